"""The rooms, and all that is built into them."""
from . import fittings, fixtures, rooms  # noqa: F401
