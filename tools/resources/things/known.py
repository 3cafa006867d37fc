"""Makes resources/vision/known.onnx of what npm has: known.py …/models/centernet.json OUT.onnx

It answers with 84 channels of stride 4 for a picture of 512 × 512 points, from 0 to 255: the 80 kinds, and four reaches.
"""
import sys

import torch
from torch import nn

import learn
from trunk import BOXES, Trunk


class Known(nn.Module):
    def __init__(self):
        super().__init__()
        self.trunk = Trunk(sys.argv[1])

    def forward(self, picture):
        return torch.cat(self.trunk(picture, BOXES), 1)


learn.export(Known(), (3, 512), sys.argv[2])
