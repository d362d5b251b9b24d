/*
 * Renders the links of a quadrant in sizes by count, then places them in rows around the middle of
 * the circle. Sizes are chosen while rendering, but places need measured widths, so _arrange runs
 * afterwards. Its order matters: placing hides the links that find no room, updateVisibleLinks
 * then marks the selected ones and counts the selected values without a visible link, and the
 * navigation takes its order from the rows in _bgArea. The selection itself belongs to the
 * quadrant, which is the parent.
 */
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import { Control } from '../../../../ui/core/Control.ts';
import { ItemNavigation } from '../../../../ui/core/delegate/ItemNavigation.ts';
import type { RendererInterface } from '../../../../ui/core/rendering/RendererInterface.ts';
import type { ControlEvent } from '../../../../ui/events/ControlEvent.ts';
import getText from '../util/getText.ts';
import quadrantArea, { type Row } from './quadrantArea.ts';
import { TargetFilterLink } from './TargetFilterLink.ts';
import type { TargetFilterQuadrant } from './TargetFilterQuadrant.ts';
import '../library.ts';
import withTexts from '../util/withTexts.ts';

const SIZES = ['Large', 'Medium', 'Small', 'Smallest'];
const PAGE = 5;

/** In pixels. */
const MARGIN = 8;
const GAP = 8;

/** The links of a quadrant: the more often a value occurs, the larger it is. */
export class TargetFilterLinksCloud extends Control {
  static {
    declareClass(this, 'kaw.suite.ui.commons.targetfilter.TargetFilterLinksCloud', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: { index: { type: 'int', defaultValue: 0 } },
        aggregations: {
          links: {
            type: 'kaw.suite.ui.commons.targetfilter.TargetFilterLink',
            multiple: true,
            singularName: 'link',
          },
          _others: {
            type: 'kaw.suite.ui.commons.targetfilter.TargetFilterLink',
            multiple: false,
            visibility: 'hidden',
          },
        },
      },
      renderer: { apiVersion: 2, render },
    });
  }

  constructor(...args: Arguments<TargetFilterLinksCloud>) {
    super(...args);
  }

  declare _bgArea: Row<TargetFilterLink>[];
  /** Takes back the selected values that have no link. */
  declare _othersLink: TargetFilterLink;
  declare _itemNavigation: ItemNavigation | undefined;

  override init(): void {
    this._bgArea = [];
    this._othersLink = withTexts(
      new TargetFilterLink(this.getId('others-link'), {
        emphasized: true,
        subtle: false,
        press: () => this._getQuadrant()?._removeOthers(),
      }),
      { text: () => `+000 ${getText('TARGETFILTER_MORE_TEXT')}` },
    );
    this._othersLink.addStyleClass('kawSuiteUiTFOthersLine');
    this.setAggregation('_others', this._othersLink, true);
  }

  override exit(): void {
    this._itemNavigation?.destroy();
  }

  private _getQuadrant(): TargetFilterQuadrant | null {
    return this.getParent() as TargetFilterQuadrant | null;
  }

  /** Links are kept for other values, whose sizes, places and marks are others. */
  updateLinks(reason?: string): void {
    this.updateAggregation('links', reason);
    this.invalidate();
    this._getQuadrant()?._onLinksUpdated();
  }

  /** Each link carries one class, which follows its count. */
  _setFontSizes(links: TargetFilterLink[]): void {
    const counts = links.map((link) => Number(link.getCount()));
    const distinct = [...new Set(counts)];
    const [min, max] = [Math.min(...counts), Math.max(...counts)];

    for (const [index, link] of links.entries()) {
      const count = counts[index];
      // The greatest count gives 0 and the least 3.99, so 3; a factor of 4 would point beyond the
      // last size. Counts of 100, 60, 50 and 10 give 0, 1.77, 2.21 and 3.99, and so Large, Medium,
      // Small and Smallest.
      let size = Math.floor((3.99 * (max - count)) / (max - min));
      // One or two different counts take only the middle sizes, that of the first link Medium and
      // the other Small: 7, 7 and 3 give Medium twice and Small once. With a single count the
      // division above is 0 by 0, and its NaN is replaced here.
      if (distinct.length < 3) {
        size = count === distinct[0] ? 1 : 2;
      }
      for (const name of SIZES) {
        link.toggleStyleClass(name, name === SIZES[size]);
      }
    }
  }

  _setOthersCount(count: number): void {
    const link = this._othersLink;
    link.setCount(count).toggleStyleClass('Hidden', !(count > 0));
    if (count > 0) {
      withTexts(link, { text: () => `+${count} ${getText('TARGETFILTER_MORE_TEXT')}` });
    }
  }

  /** Brings links and selection together: which values are selected, and which of them have a link. */
  updateVisibleLinks(): void {
    const filters = this._getQuadrant()?._oFilters;
    if (!filters) {
      return;
    }
    // A value whose link has gone since the last time must count among the others.
    for (const selected of filters.values()) {
      delete selected.linkId;
    }
    for (const link of this.getLinks()) {
      const classes = link.getDomRef()?.classList;
      // Read from the page, so a link that isn't rendered, or was hidden for want of room, doesn't
      // count as showing its value.
      if (classes?.contains('kawSuiteUiTFLine') && !classes.contains('Hidden')) {
        const selected = filters.get(link.getKey());
        link.setSelected(!!selected);
        if (selected) {
          selected.linkId = link.getId();
        }
      }
    }
    // Five selected values, of which three have a visible link, give +2.
    this._setOthersCount([...filters.values()].filter(({ linkId }) => !linkId).length);
  }

  // places

  override onAfterRendering(): void {
    this._arrange();
  }

  /** Again with each size of the filter, which may have had none when it was rendered. */
  _arrange(): void {
    this._placeLinks();
    this.updateVisibleLinks();
    this.initItemNavigation();
  }

  initQuadArea(
    outerRadius: number,
    height: number,
    innerRadius: number,
    offset: number,
    margin: number,
  ): void {
    this._bgArea = quadrantArea.rowsOf(
      { outerRadius, height, innerRadius, offset, margin },
      {
        isCompact: this.isCompact(),
        isPhone: document.documentElement.classList.contains('kawUiMedia-Std-Phone'),
      },
    );
  }

  isCompact(): boolean {
    return !!this.getDomRef()?.closest('.kawUiSizeCompact');
  }

  /** Where nothing can be measured, all links stand where the page puts them. */
  private _placeLinks(): void {
    const links = this.getLinks().filter((link) => link.getDomRef());
    const quadrant = this._getQuadrant();
    const size = quadrant?.getDomRef()?.offsetWidth;
    if (!quadrant || !size) {
      // One row with all links keeps the navigation by keys working without an arrangement.
      this._bgArea = [{ start: 0, width: 0, offset: 0, height: 0, placed: links }];
      return;
    }
    const [center, box] = [quadrant._getCenter(), quadrant.getDomRef('box')];
    const offset = (box?.offsetHeight ?? 0) + MARGIN;
    const height = quadrant.getDomRef()!.offsetHeight;
    // A quadrant 300 wide, with a centre of 120 and a box 40 high, gives an outer radius of 300,
    // an inner one of 60 and an offset of 48.
    this.initQuadArea(size, height, (center?.offsetWidth ?? 0) / 2, offset, MARGIN);

    // a selected link is wider, and must not lose its text then
    for (const link of links) {
      // This also drops the former maxWidth, which would limit the width measured below.
      link._setPlace({ fontWeight: 'bold' });
    }
    const measured = links.map((link) => ({
      thing: link,
      width: Math.ceil(link.getDomRef()!.getBoundingClientRect().width),
    }));
    // The sides that face the middle of the circle, from which places are counted. Quadrant 2, at
    // the lower left, uses right and top.
    const [x, y] = [
      [0, 3].includes(this.getIndex()) ? 'left' : 'right',
      this.getIndex() < 2 ? 'bottom' : 'top',
    ];
    for (const { thing: link, row, start, width } of quadrantArea.fill(
      this._bgArea,
      measured,
      GAP,
    )) {
      // A link without a row is hidden and loses its styles.
      link.toggleStyleClass('Hidden', !row);
      link._setPlace(
        row && {
          [x]: `${start}px`,
          [y]: `${row.offset}px`,
          maxWidth: `${width}px`,
          lineHeight: `${row.height}px`,
        },
      );
    }
  }

  // keys

  initItemNavigation(): void {
    if (!this._itemNavigation) {
      this._itemNavigation = new ItemNavigation().setCycling(false).setPageSize(PAGE);
      this.addDelegate(this._itemNavigation);
    }
    const isUpper = this.getIndex() < 2;
    const isLeft = [1, 2].includes(this.getIndex());
    // Rows and links run outward from the middle, while the keys follow the reading order, so the
    // upper quadrants turn the rows round and the left ones the links. Both are copied first, as
    // reverse changes an array in place.
    const rows = isUpper ? [...this._bgArea].reverse() : this._bgArea;
    const links = rows.flatMap(({ placed }) => (isLeft ? [...placed].reverse() : placed));
    this._itemNavigation.updateReferences(
      this.getDomRef(),
      links.map((link) => link.getDomRef()!),
    );
  }

  override onkawpageup(event: ControlEvent): void {
    const navigation = this._itemNavigation;
    // Before any of the first five links there is no full page, so the focus goes to the first
    // link.
    if (navigation && navigation.getFocusedIndex() < PAGE) {
      navigation.focusItem(0, event);
    }
  }
}
export default TargetFilterLinksCloud;

function render(rm: RendererInterface, cloud: TargetFilterLinksCloud): void {
  const links = cloud.getLinks();
  rm.openStart('div', cloud).class('kawSuiteUiTFLinksCloud').openEnd();
  cloud._setFontSizes(links);
  for (const link of links) {
    // A link without text gets no element, and _placeLinks leaves it out for that reason.
    if (link.getText()) {
      rm.renderControl(link);
    }
  }
  // Hidden until updateVisibleLinks has counted after the rendering.
  cloud._othersLink.addStyleClass(`Quad${cloud.getIndex()} Hidden`);
  rm.renderControl(cloud._othersLink).close('div');
}
