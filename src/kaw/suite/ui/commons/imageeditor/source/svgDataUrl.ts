import XMLHelper from '../../../../../ui/util/XMLHelper.ts';

/**
 * An SVG as a data URL, with its size in pixels: some browsers draw nothing of an SVG whose size they
 * don't know.
 */
function svgDataUrl(text: string): string {
  const svg = new DOMParser().parseFromString(text, 'image/svg+xml').documentElement;

  for (const name of ['width', 'height'] as const) {
    const size = (svg as unknown as SVGSVGElement)[name]?.baseVal?.value;
    if (size > 0) {
      svg.setAttribute(name, `${size}px`);
    }
  }
  return `data:image/svg+xml;base64,${encode(XMLHelper.serialize(svg))}`;
}

/** In UTF-8, since `btoa` takes no other characters than those of one byte. */
function encode(text: string): string {
  return btoa(
    Array.from(new TextEncoder().encode(text), (byte) => String.fromCharCode(byte)).join(''),
  );
}

export default svgDataUrl;
