/** Calls back when what was just written can be measured. The native app has no frames, so a timer stands in. */
function nextFrame(callback: () => void): void {
  window.setTimeout(callback, 0);
}

export default nextFrame;
