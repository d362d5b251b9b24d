/*
 * Shows accounts in columns under a header with their common balance. Rendering and layout take
 * turns: the columns depend on the measured width, so a drawn group may invalidate itself once
 * more to be drawn in its new arrangement. The balance is cached in _total, which is cleared
 * before each rendering and adjusted or rebuilt when accounts report a change through
 * _valueChanged. Such changes are written straight into the page and passed on to the panel, if
 * there is one.
 */
import '../library.ts';
import { Button } from '../../../../m/Button.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import { Control } from '../../../../ui/core/Control.ts';
import { InvisibleText } from '../../../../ui/core/InvisibleText.ts';
import ResizeHandler from '../../../../ui/core/ResizeHandler.ts';
import getText from '../util/getText.ts';
import withTexts from '../util/withTexts.ts';
import { Arrangement } from './Arrangement.ts';
import collapseArrow from './collapseArrow.ts';
import decimals from './decimals.ts';
import dragAccounts from './dragAccounts.ts';
import highlight from './highlight.ts';
import isWhole from './isWhole.ts';
import type { TAccount } from './TAccount.ts';
import TAccountGroupRenderer from './TAccountGroupRenderer.ts';
import type { TAccountPanel } from './TAccountPanel.ts';
import TAccountUtils from './TAccountUtils.ts';
import totalOf, { type Total } from './totalOf.ts';

/** Several accounts with their common balance, in as many columns as there is room for. */
export class TAccountGroup extends Control {
  static {
    declareClass(this, 'kaw.suite.ui.commons.taccount.TAccountGroup', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          title: { type: 'string', group: 'Misc', defaultValue: '' },
          collapsed: { type: 'boolean', group: 'Misc', defaultValue: false },
        },
        defaultAggregation: 'accounts',
        aggregations: {
          accounts: { type: 'kaw.suite.ui.commons.taccount.TAccount', multiple: true },
          _buttons: { type: 'kaw.m.Button', multiple: true, visibility: 'hidden' },
        },
      },
      renderer: TAccountGroupRenderer,
    });
  }

  declare _arrangement: Arrangement;
  /**
   * The cached balance; undefined means that _getSum has to build it again.
   */
  declare _total: Total | undefined;
  declare _resizeId: string | undefined;
  /**
   * Set by Arrangement.move, so that the focus follows an account moved by keyboard. It serves one
   * rendering and is then cleared.
   */
  declare _focusAfterRendering: TAccount | undefined;
  declare _buttons: Record<'arrow' | 'expandAll' | 'collapseAll', Button>;
  declare _description: InvisibleText;

  constructor(...args: Arguments<TAccountGroup>) {
    super(...args);
  }

  override init(): void {
    this._arrangement = new Arrangement(this);
    // Has to exist before the buttons, which name it as their description. It is not in an
    // aggregation of the group, so exit destroys it.
    this._description = withTexts(new InvisibleText(), { text: 'TACCOUNT_ALL_HINT' }).toStatic();
    // Makes one of the two buttons for all accounts. With false the name is "expand", which gives
    // the id suffix "expand-all", the icon of that name and the text key TACCOUNT_EXPAND.
    const all = (isCollapsed: boolean) => {
      const name = isCollapsed ? 'collapse' : 'expand';
      const texts = [`TACCOUNT_${name.toUpperCase()}`, 'TACCOUNT_ALL', 'TACCOUNT_TITLE'];
      return withTexts(
        new Button(this.getId(`${name}-all`), {
          type: 'Transparent',
          icon: `kaw-icon://${name}-all`,
          ariaDescribedBy: this._description,
          press: () => this._expandCollapseAllAccounts(isCollapsed),
        }),
        { tooltip: () => texts.map((key) => getText(key)).join(' ') },
      ).addStyleClass('kawSuiteUiCommonsGroupHeaderIcon');
    };
    this._buttons = {
      arrow: collapseArrow.create(this),
      expandAll: all(false),
      collapseAll: all(true),
    };
    for (const button of Object.values(this._buttons)) {
      this.addAggregation('_buttons', button, true);
    }
  }

  override exit(): void {
    ResizeHandler.deregister(this._resizeId);
    this._description.destroy();
    dragAccounts.release(this);
  }

  override onBeforeRendering(): void {
    this._total = undefined;
    collapseArrow.update(this._buttons.arrow, this);
    // Each rendering registers anew in onAfterRendering, so the former registration is removed
    // first; otherwise they would pile up.
    ResizeHandler.deregister(this._resizeId);
  }

  override onAfterRendering(): void {
    this._resizeId = ResizeHandler.register(this, () => this._adjustUI());
    dragAccounts.setUp(this);
    highlight.show();
    this._adjustUI();
    (this._focusAfterRendering?.getDomRef() as HTMLElement | undefined)?.focus();
    this._focusAfterRendering = undefined;
    this._getPanel()?._valueChanged();
  }

  /** An account was drawn by itself. */
  _accountRendered(_account: TAccount): void {
    // Before the group itself is in the page there is no sum to update; its own onAfterRendering
    // does this work then.
    if (this.getDomRef()) {
      dragAccounts.setUp(this);
      this._valueChanged();
    }
  }

  /**
   * Asks the arrangement whether the width calls for other columns. At 1000 pixels it is ceil(1000
   * / 336) - 1 = 2 columns, at 1100 it is 3. The invalidation leads back here after rendering, but
   * fit then finds the count unchanged and answers false, which ends the cycle.
   */
  _adjustUI(): void {
    const content = this.getDomRef('content') as HTMLElement | null;
    if (content && !this.getCollapsed() && this._arrangement.fit(content.offsetWidth)) {
      this.invalidate();
    }
  }

  /**
   * Changes the accounts only; whether the group itself is collapsed stays as it is.
   */
  _expandCollapseAllAccounts(isCollapsed: boolean): void {
    for (const account of this.getAccounts()) {
      account.setCollapsed(isCollapsed);
    }
  }

  /**
   * Undefined when the group stands elsewhere than in a panel, so callers must allow for that;
   * _getSumText then uses 0 fraction digits.
   */
  _getPanel(): TAccountPanel | undefined {
    const parent = this.getParent();
    const isPanel = parent?.isA('kaw.suite.ui.commons.taccount.TAccountPanel');
    return isPanel ? (parent as TAccountPanel) : undefined;
  }

  /** What the user has collapsed stays so. */
  override _holdsUserState(): boolean {
    return true;
  }

  // balance

  /** The last page of a service may bring no account, but the total. */
  override updateAggregation(...args: Parameters<Control['updateAggregation']>): void {
    super.updateAggregation(...args);
    this._valueChanged();
  }

  _getSum(): Total {
    // Asks each account for its own cached sum, so a rebuild adds up one number per account and
    // not every posting again.
    this._total ??= totalOf(
      this.getAccounts().map((account) => ({
        sum: account._getSum(),
        measure: account.getMeasureOfUnit(),
        correct: true,
      })),
      isWhole(this, 'accounts'),
    );
    return this._total;
  }

  /** Amounts of several currencies have no sum. */
  _getSumText(): string {
    const { sum, measure, correct } = this._getSum();
    const side = getText(decimals.sign(sum) > 0 ? 'TACCOUNT_CREDIT' : 'TACCOUNT_DEBIT');
    const digits = this._getPanel()?.getMaxFractionDigits() ?? 0;
    const amount = TAccountUtils.formatCurrency(sum, measure, digits);
    return correct ? `${side}: ${amount} ${measure}` : '-';
  }

  _getAriaLabel(): string {
    return `${this.getTitle()} ${this._getSumText()}`;
  }

  /** Without a difference there may be other accounts or units. */
  _valueChanged(difference?: string, isDebit = false): void {
    const element = this.getDomRef('sum');
    // If adjust yields a sum, it replaces the old one while measure and correct are kept. If it
    // yields none, or the group is not drawn, the cache is dropped and the next _getSum starts
    // from the accounts.
    const sum = element ? decimals.adjust(this._total?.sum, difference, isDebit) : undefined;
    this._total = this._total && sum !== undefined ? { ...this._total, sum } : undefined;
    if (element) {
      element.textContent = this._getSumText();
      this.getDomRef()?.setAttribute('aria-label', this._getAriaLabel());
    }
    this._getPanel()?._valueChanged();
  }
}
export default TAccountGroup;
