"""The man: his body and his bones."""
from kit import model

from . import body, skeleton


@model
def man(m):
    eyes = body.dress(m)

    def finish(mesh):
        rig = skeleton.raise_up()
        skeleton.hang(mesh, m, rig)
        skeleton.hang(eyes.mesh(), eyes, rig)
    return finish
