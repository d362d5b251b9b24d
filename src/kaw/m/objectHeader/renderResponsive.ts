/** The responsive layout of an object header: the title block, columns of states, and the tabs. */
import Log from '../../base/Log.ts';
import type { Control } from '../../ui/core/Control.ts';
import type { RendererInterface } from '../../ui/core/rendering/RendererInterface.ts';
import type { IconTabBar } from '../IconTabBar.ts';
import type { ObjectHeader } from '../ObjectHeader.ts';
import deviceKind from '../shared/deviceKind.ts';
import writeTooltip from '../shared/writeTooltip.ts';
import common from './common.ts';
import type { States } from './findStates.ts';
import renderResponsiveTitle from './renderResponsiveTitle.ts';

const COMPONENT = 'kaw.m.ObjectHeader';

/** The kinds of header containers, each with the aggregation of what it shows. */
const STRIPS = [
  ['kaw.m.HeaderContainer', 'content'],
  ['kaw.suite.ui.commons.HeaderContainer', 'items'],
];

/**
 * Looked up with the number of columns minus one, so there has to be an entry for each result of
 * countColumns(), from 1 to 4.
 */
const COLUMN_CLASSES = ['kawMOHROneCols', 'kawMOHRTwoCols', 'kawMOHRThreeCols', 'kawMOHRFourCols'];
const MAX_STATES_BESIDE_TITLE = 3;

/**
 * Finds the tabs before it writes anything, because the class for the border depends on them.
 * Attributes and statuses are joined into one list here, attributes first, and are spread over the
 * columns as such.
 */
function renderResponsive(rm: RendererInterface, header: ObjectHeader, states: States): void {
  const container = header.getHeaderContainer();
  const bar = container?.isA('kaw.m.IconTabBar') ? (container as IconTabBar) : undefined;
  const tabs = bar ? findTabHeader(header, bar) : findStrip(container);
  // renderText() gives this id to the title's text, and writes that element even for an empty
  // title.
  const labelledby = { value: header.getId('txt'), append: true };

  rm.openStart('div', header).class('kawMOHROuter');
  writeTooltip(rm, header);
  rm.accessibilityState(header, { role: 'region', labelledby }).openEnd();
  rm.openStart('div')
    .class('kawMOHR')
    .class(tabs ? 'kawMOHRNoBorder' : '');
  common.writeBackground(rm, header, 'kawMOHR');
  rm.openEnd();
  renderContent(rm, header, [...states.attributes, ...states.statuses]);
  if (tabs) {
    rm.openStart('div')
      .class('kawMOHRTabs')
      .class(bar ? 'kawMOHRTabsITB' : '')
      .openEnd();
    rm.renderControl(tabs).close('div');
  }
  rm.close('div');
  if (bar) {
    // The tab header has been rendered above, so the bar must leave it out. The flag has to be set
    // before the bar is rendered, and is reset to false when there are no tabs to show.
    bar._bHideHeader = !!tabs;
    rm.renderControl(bar);
  }
  rm.close('div');

  // A bound title may be empty until its data arrive, so only an unbound one is worth a warning.
  if (!header.getTitle() && !header.getBinding('title')) {
    Log.warning("The title shouldn't be empty!", null, COMPONENT);
  }
}

export default renderResponsive;

function findTabHeader(header: ObjectHeader, bar: IconTabBar): Control | undefined {
  // Besides finding the tab header, this stores the count of tabs on the header. An invisible tab
  // header counts as 0, however many items it has.
  const tabHeader = bar._getIconTabHeader();
  header._iCountVisTabs = tabHeader.getVisible() ? tabHeader.getItems().length : 0;
  return header._iCountVisTabs > 0 ? tabHeader : undefined;
}

function findStrip(container: Control | null): Control | undefined {
  if (!container) {
    return undefined;
  }
  // For a container of another kind find() gives nothing, and the empty array turns that into an
  // undefined name. The container is then reported and left out.
  const [, aggregation] = STRIPS.find(([name]) => container.isA(name)) ?? [];
  if (!aggregation) {
    Log.warning(
      `The control ${container} is not supported for aggregation "headerContainer"`,
      null,
      COMPONENT,
    );
    return undefined;
  }
  // The name of the aggregation differs by kind, so its content is read through the metadata. An
  // empty container counts as no tabs, which saves the div around it and keeps the border.
  return container.getMetadata().getAggregation(aggregation)?.get(container).length
    ? container
    : undefined;
}

function renderContent(rm: RendererInterface, header: ObjectHeader, items: Control[]): void {
  // One to three states can stand next to the title on a full-screen desktop, and then share a
  // single column. A fourth sends them to the regular columns.
  const isBesideTitle =
    usesFullScreen(header) && items.length > 0 && items.length <= MAX_STATES_BESIDE_TITLE;
  header._iCountVisAttrStat = items.length;

  rm.openStart('div')
    .class('kawMOHRMaxWidth')
    .class(isBesideTitle ? 'kawMOHRStatesOneOrThree' : '')
    .openEnd();
  renderResponsiveTitle(rm, header);
  if (items.length > 0) {
    rm.openStart('div', header.getId('states')).class('kawMOHRStates').openEnd();
    renderColumns(rm, items, isBesideTitle ? 1 : countColumns(header));
    rm.close('div');
  }
  rm.close('div');
}

function usesFullScreen(header: ObjectHeader): boolean {
  return (
    deviceKind.isDesktop() && header._isMediaSize('Desktop') && header.getFullScreenOptimized()
  );
}

function countColumns(header: ObjectHeader): number {
  // The header's own width decides, not the device: 3 columns for desktop width, or 4 in full
  // screen, 2 for tablet width and 1 below that.
  if (header._isMediaSize('Desktop')) {
    return usesFullScreen(header) ? 4 : 3;
  }
  return header._isMediaSize('Tablet') ? 2 : 1;
}

/** The first columns take what doesn't divide evenly. */
function renderColumns(rm: RendererInterface, items: Control[], columns: number): void {
  let start = 0;
  for (let column = 0; start < items.length; column++) {
    // Each column takes its share of what is left, rounded up. Seven items in 3 columns give
    // ceil(7/3) = 3, ceil(4/2) = 2 and 2. The last column divides by 1 and takes the rest, so the
    // divisor never reaches 0. Two items in 4 columns fill two, and the loop stops without writing
    // empty ones.
    const end = start + Math.ceil((items.length - start) / (columns - column));
    rm.openStart('div')
      .class(`kawMOHRStatesCont${column + 1}`)
      .class(COLUMN_CLASSES[columns - 1])
      .openEnd();
    for (const item of items.slice(start, end)) {
      rm.openStart('div').class(
        item.isA('kaw.m.ObjectAttribute') ? 'kawMOHRAttr' : 'kawMOHRStatus',
      );
      rm.openEnd().renderControl(item).close('div');
    }
    rm.close('div');
    start = end;
  }
}
