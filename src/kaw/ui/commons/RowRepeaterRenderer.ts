/** Writes a row repeater. Renderers made from this one arrange its three parts. */
import extendRenderer from '../../m/shared/extendRenderer.ts';
import writeTooltip from '../../m/shared/writeTooltip.ts';
import type { RendererInterface } from '../core/rendering/RendererInterface.ts';
import getText from './getText.ts';
import type { RowRepeater } from './RowRepeater.ts';
import type { SegmentedButton } from './SegmentedButton.ts';

/**
 * Begins the class names that are written here: with `Ptb` it gives `kawUiRrPtb`.
 */
const CLASS = 'kawUiRr';

const RowRepeaterRenderer = {
  apiVersion: 2,
  extend: extendRenderer,

  // Calls go through `this`, so an object that replaces `renderParts` or a single part, and is
  // itself the receiver here, has its own version used.
  render(rm: RendererInterface, repeater: RowRepeater): void {
    rm.openStart('div', repeater).class(`${CLASS}Design${repeater.getDesign()}`);
    writeTooltip(rm, repeater);
    rm.openEnd();
    this.renderParts(rm, repeater);
    rm.close('div');
  },

  renderParts(rm: RendererInterface, repeater: RowRepeater): void {
    const isBare = repeater.getDesign() === 'BareShell';
    if (!isBare) {
      this.renderHeader(rm, repeater);
    }
    this.renderBody(rm, repeater);
    if (!isBare) {
      this.renderFooter(rm, repeater);
    }
  },

  renderHeader(rm: RendererInterface, repeater: RowRepeater): void {
    renderToolbar(rm, 'Ptb', 'FILTER', repeater.getAggregation('_filterChoice')!);
    renderToolbar(rm, 'Stb', 'SORT', repeater.getAggregation('_sorterChoice')!);
  },

  renderBody(rm: RendererInterface, repeater: RowRepeater): void {
    // Rows are numbered among all rows, not within the page. With 5 on a page, page 3 starts at
    // index 10, so its first row gets `row_10`, whether the rows are bound or sliced from the
    // aggregation.
    const first = repeater._getFirstIndex();
    rm.openStart('div', repeater.getId('body')).class(`${CLASS}Body`).openEnd();
    // The id holds the page number, so the list of another page is another element.
    rm.openStart('ul', repeater.getId(`page_${repeater.getCurrentPage()}`)).class(`${CLASS}Page`);
    rm.attr('role', 'list').openEnd();
    repeater._getPageRows().forEach((row, index) => {
      rm.openStart('li', repeater.getId(`row_${first + index}`))
        .class(`${CLASS}Row`)
        .openEnd();
      rm.renderControl(row).close('li');
    });
    rm.close('ul').close('div');
  },

  renderFooter(rm: RendererInterface, repeater: RowRepeater): void {
    const count = repeater._getPageCount();
    rm.openStart('div', repeater.getId('footer')).class(`${CLASS}Ftr`).openEnd();
    // The button stays while there is more than one page. With 12 rows, 5 on a page and steps of
    // 5, the page grows to 10 and then 15 rows; the count falls from 3 to 2 to 1, and null takes
    // the button's place. Without steps, a single page leaves the footer empty.
    if (repeater.getShowMoreSteps() > 0) {
      rm.renderControl(count > 1 ? repeater.getAggregation('_moreButton') : null);
    } else if (count > 1) {
      rm.renderControl(repeater.getAggregation('_previousButton'));
      rm.openStart('span', repeater.getId('position')).attr('aria-live', 'polite');
      rm.attr('dir', 'auto').openEnd(); // it may begin with a digit
      rm.text(getText('ROWREPEATER_PAGE', [`${repeater.getCurrentPage()}`, `${count}`]));
      rm.close('span').renderControl(repeater.getAggregation('_nextButton'));
    }
    rm.close('div');
  },
};

export default RowRepeaterRenderer;

function renderToolbar(
  rm: RendererInterface,
  name: 'Ptb' | 'Stb',
  label: 'FILTER' | 'SORT',
  choice: SegmentedButton,
): void {
  // Without entries the label is left out too. The repeater fills the choice in
  // `onBeforeRendering`, so its buttons are up to date by now.
  if (choice.getButtons().length > 0) {
    rm.openStart('div')
      .class(CLASS + name)
      .openEnd();
    rm.openStart('span')
      .openEnd()
      .text(getText(`ROWREPEATER_${label}`))
      .close('span');
    rm.renderControl(choice).close('div');
  }
}
