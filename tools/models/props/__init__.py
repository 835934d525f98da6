"""The things of the catalogue. Loose ones have their origin in their middle."""
from . import creatures, furniture, household, kitchen, toys  # noqa: F401
