"""The man: his body, his bones and his expressions."""
from kit import model

from . import body, expressions, skeleton


@model
def man(m):
    others = body.dress(m)
    expressions.write()

    def finish(mesh):
        rig = skeleton.raise_up()
        skeleton.hang(mesh, m, rig)
        for other in others:
            skeleton.hang(other.mesh(), other, rig)
    return finish
