/**
 * Changes a microphone's sound block by block and hands the result out as a new audio track. The
 * browser calls the processor with each full block, applyRobotEffect fills the output, and close
 * ends the track and the audio graph together.
 */
const BLOCK = 4096;
const SPEED = 0.75;

/** Plays one block backwards and slower, which lowers the voice. */
export function applyRobotEffect(input: Float32Array, output: Float32Array): void {
  const last = input.length - 1;
  for (let index = 0; index <= last; index++) {
    const whole = Math.floor(index * SPEED);
    const fraction = index * SPEED - whole;
    const sample = input[last - whole];
    // Reads between two neighbours: for index 1 the place is 0.75, so 4095 and 4094 give 4094.25.
    // A speed below 1 keeps the lower neighbour inside the block.
    output[index] = sample + (input[last - whole - 1] - sample) * fraction;
  }
}

/** The microphone's voice so changed that nobody at the door knows who speaks. */
export function robotVoice(microphone: MediaStream): { track: MediaStreamTrack; close(): void } {
  const context = new AudioContext();
  void context.resume();
  const source = context.createMediaStreamSource(microphone);
  const processor = context.createScriptProcessor(BLOCK, 1, 1);
  const destination = context.createMediaStreamDestination();
  processor.onaudioprocess = ({ inputBuffer, outputBuffer }) =>
    applyRobotEffect(inputBuffer.getChannelData(0), outputBuffer.getChannelData(0));
  source.connect(processor).connect(destination);
  const [track] = destination.stream.getAudioTracks();
  return {
    track,
    close: () => {
      track.stop();
      source.disconnect();
      processor.disconnect();
      void context.close();
    },
  };
}
