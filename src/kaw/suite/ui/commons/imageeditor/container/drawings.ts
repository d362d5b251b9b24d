/** The markup of what the entries of the lists show. */
const CLASS = 'kawSuiteUiCommonsImageEditorContainerGridItemHeader';

const drawings = {
  /** Small numbers are taken for a ratio, large ones for pixels. */
  rectangle(width: number, height: number): string {
    const factor = width < 100 ? 10 : width > 100 ? 0.1 : 1;
    const [w, h] = [round(width * factor), round(height * factor)];
    return svg(`-1 -1 ${w + 2} ${h + 2}`, `<rect x="0" y="0" width="${w}" height="${h}"/>`);
  },

  ellipse(width: number, height: number): string {
    const [rx, ry] = [width * 100, height * 100].map(round);
    return svg(
      `${-(rx + 2)} ${-(ry + 2)} ${2 * rx + 4} ${2 * ry + 4}`,
      `<ellipse cx="0" cy="0" rx="${rx}" ry="${ry}"/>`,
    );
  },

  /** The container's only thumbnail, seen through one of its filters. */
  preview(containerId: string, type: string): string {
    const use = `<use href="#${containerId}-origThumbnail" filter="url(#${containerId}-${type})"/>`;
    return `<svg xmlns="http://www.w3.org/2000/svg" class="${CLASS}Content ${CLASS}FilterContent">${use}</svg>`;
  },
};

function svg(viewBox: string, content: string): string {
  return `<svg xmlns="http://www.w3.org/2000/svg" class="${CLASS}Content" viewBox="${viewBox}">${content}</svg>`;
}

/** Without the last digits that tenths bring with them. */
function round(value: number): number {
  return Math.round(value * 1000) / 1000;
}

export default drawings;
