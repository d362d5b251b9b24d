import isSafeUrl from '../../../../base/security/isSafeUrl.ts';
import type NodeSelection from '../../svg/NodeSelection.ts';

const CONTAINER = 'v-imagefills';

/** Tiles bars with images, from their beginning on, each as high as the bar. */
const imageFills = {
  /** Those of a palette that may be shown. */
  safe: (palette: readonly unknown[] | null | undefined): string[] =>
    (palette ?? [])
      .filter((url): url is string => Boolean(url) && isSafeUrl(url, true))
      .map(String),

  /** The paints, one for each image. Without images none are left. */
  draw(root: NodeSelection, images: readonly string[], size: number, suffix: string): string[] {
    const idOf = (index: number) => `image-fill-${index}-${suffix}`;

    root
      .selectAll(`:scope > .${CONTAINER}`)
      .join('defs', images.length > 0 ? [images] : [], { class: CONTAINER })
      .selectAll('pattern')
      .join('pattern', images, { patternUnits: 'userSpaceOnUse' })
      .attr('id', (_image, index) => idOf(index))
      .attr('width', size)
      .attr('height', size)
      .selectAll('image')
      .join('image', (image: string) => [image])
      .attr('href', (image) => image)
      .attr('width', size)
      .attr('height', size);
    return images.map((_image, index) => `url(#${idOf(index)})`);
  },
};

export default imageFills;
