/*
 * Feeds in a ramp of sample numbers, so every output value tells which place it was read from.
 */
import { applyRobotEffect } from './robot-voice';

describe('the voice changer', () => {
  it('plays a block backwards, at three quarters of its speed', () => {
    const output = new Float32Array(4096);
    applyRobotEffect(Float32Array.from(output.keys()), output);
    expect([...output.slice(0, 3), output[4095]]).toEqual([4095, 4094.25, 4093.5, 1023.75]);
  });
});
