/**
 * How dark pixels are, from 0 for white to 1 for black. The channels count by how bright the eye sees
 * them; what is transparent counts as white.
 */
function darkness(pixels: Uint8ClampedArray): number {
  let sum = 0;
  for (let index = 0; index < pixels.length; index += 4) {
    const [red, green, blue] = [0, 1, 2].map((channel) => 1 - pixels[index + channel] / 255);
    const alpha = pixels[index + 3] / 255;
    sum += (0.2126 * red ** 2 + 0.7152 * green ** 2 + 0.0722 * blue ** 2) * alpha;
  }
  return pixels.length && (sum * 4) / pixels.length;
}
export default darkness;
