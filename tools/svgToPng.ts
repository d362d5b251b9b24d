import { createRequire } from 'node:module';
import { Resvg } from '@resvg/resvg-js';
import { fontFiles } from '../platform/TextSizes.ts';

export interface PngOptions {
  /** Pixels of the picture for one of the SVG. */
  zoom?: number;
  /** The colour beneath the SVG. */
  background?: string;
}

/** An SVG document as a PNG, with every text in the font by which the stand-in measures. */
export function svgToPng(
  svg: string,
  { zoom = 2, background = '#ffffff' }: PngOptions = {},
): Buffer {
  const require = createRequire(import.meta.url);
  const font = {
    fontFiles: Object.values(fontFiles).map((file) => require.resolve(file)),
    loadSystemFonts: false,
    defaultFontFamily: 'Open Sans',
    sansSerifFamily: 'Open Sans',
  };

  return new Resvg(svg, { font, background, fitTo: { mode: 'zoom', value: zoom } })
    .render()
    .asPng();
}
