/*
 * Writes the HTML of an account group: a focusable outer div, a header with buttons, title and
 * balance, and the content with its columns. The columns come from the group's arrangement, and
 * asking for the balance fills the group's cached total. The ids "sum" and "content" tie the
 * result to the group, which later rewrites the one and measures the other.
 */
import type { RendererInterface } from '../../../../ui/core/rendering/RendererInterface.ts';
import getText from '../util/getText.ts';
import type { TAccountGroup } from './TAccountGroup.ts';

const COMMON = 'kawSuiteUiCommons';
const CLASS = `${COMMON}AccountGroup`;
const HEADER = `${COMMON}GroupHeader`;
const AREA = `${CLASS}DroppingArea`;

const TAccountGroupRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, group: TAccountGroup): void {
    const isCollapsed = group.getCollapsed();
    rm.openStart('div', group).class(CLASS).attr('tabindex', '0').attr('role', 'group');
    rm.attr('aria-label', group._getAriaLabel());
    if (isCollapsed) {
      rm.class(`${CLASS}Collapsed`);
    }
    rm.openEnd();
    writeHeader(rm, group);
    rm.openStart('div', group.getId('content')).class(`${CLASS}Content`);
    // The accounts are still rendered while the group is collapsed, only hidden, so their elements
    // exist and their width is 0.
    if (isCollapsed) {
      rm.style('display', 'none');
    }
    rm.openEnd();
    for (const column of group._arrangement.columns) {
      rm.openStart('div').class(`${CLASS}Column`).openEnd();
      // One area stands above the first account and one after each, so a column of 3 accounts has
      // 4 places to drop, and an empty column still has one.
      writeDropArea(rm);
      for (const account of column) {
        rm.renderControl(account);
        writeDropArea(rm);
      }
      rm.close('div');
    }
    rm.close('div').close('div');
  },
};

export default TAccountGroupRenderer;

function writeHeader(rm: RendererInterface, group: TAccountGroup): void {
  const { arrow, expandAll, collapseAll } = group._buttons;
  rm.openStart('div').class(HEADER).openEnd();
  rm.openStart('div').class(`${HEADER}ExpandWrapper`).openEnd();
  rm.renderControl(arrow).close('div');

  rm.openStart('div').class(`${HEADER}First`).openEnd();
  rm.openStart('span').class(`${HEADER}Title`).openEnd().text(group.getTitle()).close('span');
  rm.openStart('span', group.getId('sum')).class(`${COMMON}GrouptHeaderSUM`).openEnd();
  rm.text(group._getSumText()).close('span');
  rm.openStart('div').class(`${COMMON}GroupInfoIconWrapper`);
  rm.class(`${COMMON}TAccountBaseInfoIconWrapper`).attr('title', getText('TACCOUNT_SELECTED'));
  rm.openEnd().openStart('span').class(`${COMMON}InfoIcon`).openEnd().text('!').close('span');
  rm.close('div').close('div');

  rm.openStart('div').class(`${HEADER}Second`).openEnd();
  // The last two closes end the second row and the header opened at the top.
  rm.renderControl(expandAll).renderControl(collapseAll).close('div').close('div');
}

function writeDropArea(rm: RendererInterface): void {
  // Leaves its div open on purpose: the first call opens the area around the other three, and the
  // closing pair at the end shuts the text and then the area.
  const part = (name: string) =>
    rm
      .openStart('div')
      .class(AREA + name)
      .openEnd();
  part('');
  part('Inner').close('div');
  part('InnerBall').close('div');
  part('InnerText').text(getText('TACCOUNT_DROP_HERE')).close('div').close('div');
}
