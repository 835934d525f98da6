"""The man: his body, his bones and how he moves."""
from kit import model

from . import body, moves, skeleton


@model
def man(m):
    eyes = body.dress(m)

    def finish(mesh):
        rig = skeleton.raise_up()
        skeleton.hang(mesh, m, rig)
        skeleton.hang(eyes.mesh(), eyes, rig)
        moves.act(rig)
    return finish
