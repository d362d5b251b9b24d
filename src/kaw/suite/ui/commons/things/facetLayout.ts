/** Places the facets of a thing in one or two columns, and marks where each is for `FacetNavigation`. */

/** From this width on there are two columns, in pixels. */
const TWO_COLUMNS_FROM = 1024;

const DESKTOP_CLASS = 'kawUiRespGridMedia-Std-Desktop';
const LEFT_CLASS = 'kawSuiteUtiFacetLeft';

const facetLayout = {
  arrange(inspector: HTMLElement, grid: HTMLElement, facets: HTMLElement[]): void {
    const isWide =
      outerWidthOf(inspector) >= TWO_COLUMNS_FROM || grid.classList.contains(DESKTOP_CLASS);
    grid.classList.toggle('kawSuiteUtiTwoColumns', isWide);
    for (const facet of facets) {
      facet.removeAttribute('data-home');
      facet.removeAttribute('data-end');
    }
    facets[0]?.setAttribute('data-home', 'true');
    facets.at(-1)?.setAttribute('data-end', 'true');

    placeInOneColumn(facets);
    if (isWide) {
      placeInTwoColumns(facets);
    }
  },
};

export default facetLayout;

function placeInOneColumn(facets: HTMLElement[]): void {
  for (const [row, facet] of facets.entries()) {
    const cell = facet.parentElement!;
    cell.style.marginTop = '';
    cell.classList.remove(LEFT_CLASS);
    mark(facet, row, 0, row);
  }
}

/**
 * Each facet goes to the column that is shorter so far, the left one where they are level. A row of the
 * left column begins below all that came before, so it is pulled up beside a taller right column.
 */
function placeInTwoColumns(facets: HTMLElement[]): void {
  // the height of the left column less that of the right one
  let balance = 0;
  let [leftRow, rightRow] = [0, 0];

  for (const facet of facets) {
    const cell = facet.parentElement!;
    const height = pixels(facet, 'height') + pixels(cell, 'margin-bottom');
    if (balance > 0) {
      balance -= height;
      mark(facet, rightRow, 1, leftRow - 1);
      rightRow += 1;
    } else {
      cell.style.marginTop = balance < 0 ? `${balance}px` : '';
      cell.classList.toggle(LEFT_CLASS, balance === 0);
      balance += height;
      mark(facet, leftRow, 0, leftRow);
      leftRow += 1;
    }
  }
}

/** `pair` is the row of the left facet beside which a facet was placed. */
function mark(facet: HTMLElement, row: number, column: number, pair: number): void {
  facet.setAttribute('data-row', String(row));
  facet.setAttribute('data-col', String(column));
  facet.setAttribute('data-f', String(pair));
}

function outerWidthOf(element: HTMLElement): number {
  return element.offsetWidth + pixels(element, 'margin-left') + pixels(element, 'margin-right');
}

function pixels(element: HTMLElement, property: string): number {
  return Number.parseFloat(getComputedStyle(element).getPropertyValue(property)) || 0;
}
