/*
 * Draws an account in the shape of a T: a header with arrow, titles and sum, then the names of the
 * sides, the opening amounts if there are any, the postings and the totals. The structure matters
 * to dragAccounts as well, which finds accounts by their class, lets them be dragged by the header
 * and accepts drops on the zones at their edges.
 */
import type { RendererInterface } from '../../../../ui/core/rendering/RendererInterface.ts';
import getText from '../util/getText.ts';
import type { TAccount } from './TAccount.ts';

const CLASS = 'kawSuiteUiCommonsAccount';

const TAccountRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, account: TAccount): void {
    const isCollapsed = account.getCollapsed();
    rm.openStart('div', account).class(CLASS).attr('tabindex', '0').attr('role', 'group');
    rm.attr('aria-label', `${account.getTitle()} ${account._getSumText()}`);
    if (isCollapsed) {
      rm.class(`${CLASS}Collapsed`);
    }
    rm.openEnd();
    // The zone has to lie inside the element of the account, because dragAccounts climbs from it
    // to the account and takes the place next to that.
    writeDropZone(rm, 'Top');
    writeHeader(rm, account);
    rm.openStart('div', account.getId('content')).class(`${CLASS}T`);
    if (isCollapsed) {
      // A collapsed account is still written in full, postings included, and merely hidden.
      rm.style('display', 'none');
    }
    rm.openEnd();
    writeRow(rm, 'THead', [getText('TACCOUNT_DEBIT'), getText('TACCOUNT_CREDIT')]);
    if (account.getOpening()) {
      const opening = [account.getOpeningDebit(), account.getOpeningCredit()];
      writeRow(
        rm,
        'TOpening',
        opening.map((value) => account._format(value)),
      );
    }
    writeBody(rm, account);
    writeRow(rm, 'TFoot', [account._getSideTotalText(true), account._getSideTotalText(false)]);
    rm.close('div');
    writeDropZone(rm, 'Bottom');
    rm.close('div');
  },
};

export default TAccountRenderer;

/** They stand for the places before the account and behind it. */
function writeDropZone(rm: RendererInterface, side: 'Top' | 'Bottom'): void {
  rm.openStart('div').class(`kawSuiteUiCommonsTAccountDropZone${side}`).openEnd().close('div');
}

function writeHeader(rm: RendererInterface, account: TAccount): void {
  const subtitle = account.getSubtitle();
  const writeText = (name: string, text: string) =>
    rm.openStart('div').class(`${CLASS}Header${name}`).openEnd().text(text).close('div');

  rm.openStart('div').class(`${CLASS}Header`).openEnd();
  rm.renderControl(account._arrow);
  rm.openStart('div').class(`${CLASS}HeaderTexts`).openEnd();
  writeText(subtitle ? 'TitleWithSubtitle' : 'Title', account.getTitle());
  if (subtitle) {
    writeText('Subtitle', subtitle);
  }
  rm.close('div');
  rm.openStart('span', account.getId('sum')).class(`${CLASS}HeaderSum`).openEnd();
  rm.text(account._getSumText()).close('span').close('div');
}

/**
 * Each text gets a span of its own, so the order of the texts decides the side: callers pass debit
 * first, then credit.
 */
function writeRow(rm: RendererInterface, name: string, texts: readonly string[]): void {
  rm.openStart('div').class(`${CLASS}${name}`).openEnd();
  for (const text of texts) {
    rm.openStart('span').openEnd().text(text).close('span');
  }
  rm.close('div');
}

function writeBody(rm: RendererInterface, account: TAccount): void {
  // One list box spans both sides, and the items write themselves as its options.
  rm.openStart('div', account.getId('body')).class(`${CLASS}TBody`).attr('role', 'listbox');
  rm.attr('aria-multiselectable', 'true').attr('aria-label', account.getTitle()).openEnd();
  // Debit comes first to match the rows above and below. A side without postings still gets its
  // element, so that credit keeps its place as the second.
  for (const isDebit of [true, false]) {
    rm.openStart('div').class(`${CLASS}TSide`).openEnd();
    for (const item of account._getOrderedItems(isDebit)) {
      rm.renderControl(item);
    }
    rm.close('div');
  }
  rm.close('div');
}
