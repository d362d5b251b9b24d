import tagLayout from './tagLayout.ts';

/** One word below the other. Those below the plot have a place there, and are not drawn. */
const columnLayout = tagLayout.by((settings) => {
  const { data, width, height, numOfTruncation } = settings;
  let bottom = 0;

  for (const [index, tag] of data.entries()) {
    if (tag.fontSize === null || bottom > height) {
      continue;
    }
    tagLayout.measure(tag, settings);
    const canBeCut = index < numOfTruncation && tagLayout.hasRoom(tag, width, settings);
    const hasRoom = tag.width <= width || canBeCut;

    if (hasRoom && tag.height <= height) {
      bottom += tag.height;
      tag.x = 0;
      tag.y = bottom;
      if (tag.width > width) {
        tagLayout.cut(tag, width, settings);
      }
    }
  }
});

export default columnLayout;
