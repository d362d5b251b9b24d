import '../library.ts';
import Localization from '../../../../base/i18n/Localization.ts';
import type { Button } from '../../../../m/Button.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import { Control } from '../../../../ui/core/Control.ts';
import { ItemNavigation } from '../../../../ui/core/delegate/ItemNavigation.ts';
import type { ControlEvent } from '../../../../ui/events/ControlEvent.ts';
import getText from '../util/getText.ts';
import collapseArrow from './collapseArrow.ts';
import decimals from './decimals.ts';
import isWhole from './isWhole.ts';
import type { TAccountGroup } from './TAccountGroup.ts';
import type { TAccountItem } from './TAccountItem.ts';
import TAccountRenderer from './TAccountRenderer.ts';
import TAccountUtils from './TAccountUtils.ts';

export type MoveDirection = 'up' | 'down' | 'next' | 'previous';

const text = { type: 'string', group: 'Misc', defaultValue: '' } as const;
const amount = { type: 'any', group: 'Misc', defaultValue: 0 } as const;
const items = { type: 'kaw.suite.ui.commons.taccount.TAccountItem', multiple: true } as const;

/** An account of a ledger: what it is charged with on the left, what it gets on the right. */
export class TAccount extends Control {
  static {
    declareClass(this, 'kaw.suite.ui.commons.taccount.TAccount', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          title: text,
          subtitle: text,
          /** The currency of all its amounts. */
          measureOfUnit: text,
          /** The key of the properties, which are dates, by which the items are ordered. */
          orderBy: text,
          /** Whether what it began with counts in the balance. */
          opening: { type: 'boolean', group: 'Misc', defaultValue: false },
          openingDebit: amount,
          openingCredit: amount,
          collapsed: { type: 'boolean', group: 'Misc', defaultValue: false },
        },
        aggregations: {
          debit: items,
          credit: items,
          _arrow: { type: 'kaw.m.Button', multiple: false, visibility: 'hidden' },
        },
      },
      renderer: TAccountRenderer,
    });
  }

  /** The balance, until something changes it. */
  declare _sum: string | undefined;
  declare _arrow: Button;
  declare _itemNavigation: ItemNavigation | undefined;

  constructor(...args: Arguments<TAccount>) {
    super(...args);
  }

  override init(): void {
    this._arrow = collapseArrow.create(this);
    this._arrow.addStyleClass('kawSuiteUiCommonsAccountGroupCollapseIcon');
    this.setAggregation('_arrow', this._arrow, true);
  }

  override exit(): void {
    this._itemNavigation?.destroy();
  }

  override onBeforeRendering(): void {
    this._sum = undefined;
    this._getGroup()
      ?._getPanel()
      ?._showChosenProperties([...this.getDebit(), ...this.getCredit()]);
    collapseArrow.update(this._arrow, this);
  }

  override onAfterRendering(): void {
    this._setupKeyboard();
    this._setupTooltips();
    this._getGroup()?._accountRendered(this);
  }

  /** The posting that the user has chosen stays the chosen one. */
  override _holdsUserState(): boolean {
    return true;
  }

  // balance

  /** An answer may bring no posting, but the total, and a failure takes it away. */
  override updateAggregation(...args: Parameters<Control['updateAggregation']>): void {
    super.updateAggregation(...args);
    this.invalidate();
  }

  /** Positive where the account has got more than it was charged with. */
  _getSum(): string {
    const opening = this.getOpening() ? [this.getOpeningCredit()] : [];
    const charged = this.getOpening() ? [this.getOpeningDebit()] : [];
    this._sum ??= decimals.sum(
      ...this._getAmounts('credit'),
      ...opening,
      decimals.negate(decimals.sum(...this._getAmounts('debit'), ...charged)),
    );
    return this._sum;
  }

  _getSumText(): string {
    const sum = this._getSum();
    const isCredit = decimals.sign(sum) > 0;
    const side = getText(isCredit ? 'TACCOUNT_CREDIT' : 'TACCOUNT_DEBIT');
    return `${side}: ${this._format(isCredit ? sum : decimals.negate(sum))} ${this.getMeasureOfUnit()}`;
  }

  _getSideTotalText(isDebit: boolean): string {
    const opening = isDebit ? this.getOpeningDebit() : this.getOpeningCredit();
    return this._format(decimals.sum(opening, ...this._getAmounts(isDebit ? 'debit' : 'credit')));
  }

  /** Over a part of the postings there is no total. */
  private _getAmounts(side: 'debit' | 'credit'): unknown[] {
    const items = side === 'debit' ? this.getDebit() : this.getCredit();
    return isWhole(this, side) ? items.map((item) => item.getValue()) : [decimals.UNKNOWN];
  }

  _format(value: unknown): string {
    const digits = this._getMaxFractionDigits();
    return decimals.isKnown(value)
      ? TAccountUtils.formatCurrency(value, this.getMeasureOfUnit(), digits)
      : '';
  }

  /** The panel around it decides. */
  _getMaxFractionDigits(): number {
    return this._getGroup()?._getPanel()?.getMaxFractionDigits() ?? 0;
  }

  /**
   * Without a difference it is the unit that has changed. With thousands of postings, a sum over all of them for
   * each that changes would block the page.
   */
  _valueChanged(difference?: string, isDebit = false): void {
    const element = this.getDomRef('sum');
    this._sum = element ? decimals.adjust(this._sum, difference, isDebit) : undefined;
    if (element) {
      element.textContent = this._getSumText();
    }
    this._getGroup()?._valueChanged(difference, isDebit);
  }

  setMeasureOfUnit(unit: string): this {
    this.setProperty('measureOfUnit', unit);
    this._valueChanged();
    return this;
  }

  _getGroup(): TAccountGroup | undefined {
    const parent = this.getParent();
    const isGroup = parent?.isA('kaw.suite.ui.commons.taccount.TAccountGroup');
    return isGroup ? (parent as TAccountGroup) : undefined;
  }

  /** By date, those without one last. */
  _getOrderedItems(isDebit: boolean): TAccountItem[] {
    const side = isDebit ? this.getDebit() : this.getCredit();
    const key = this.getOrderBy();
    const times = new Map(key ? side.map((item) => [item, item._getTime(key)]) : []);
    const ordered = key ? side.toSorted((a, b) => times.get(a)! - times.get(b)!) : side;
    for (const [index, item] of ordered.entries()) {
      item._place = { isDebit, index, size: ordered.length };
    }
    return ordered;
  }

  // keys

  private _setupKeyboard(): void {
    const body = this.getDomRef('body') as HTMLElement | null;
    if (!this._itemNavigation) {
      this._itemNavigation = new ItemNavigation();
      this._itemNavigation.setCycling(true);
      this._itemNavigation.setDisabledModifiers({
        kawnext: ['alt', 'ctrl', 'meta'],
        kawprevious: ['alt', 'ctrl', 'meta'],
      });
      this.addDelegate(this._itemNavigation);
    }
    const found = body?.querySelectorAll<HTMLElement>('.kawSuiteUiCommonsAccountItem') ?? [];
    this._itemNavigation.setRootDomRef(body as HTMLElement);
    this._itemNavigation.setItemDomRefs([...found]);
  }

  /** With Ctrl, the arrows move the whole account. */
  override onkeydown(event: ControlEvent): void {
    const isRtl = Localization.getRTL();
    const directions: Readonly<Record<string, MoveDirection>> = {
      ArrowUp: 'up',
      ArrowDown: 'down',
      ArrowRight: isRtl ? 'previous' : 'next',
      ArrowLeft: isRtl ? 'next' : 'previous',
    };
    const direction = directions[event.key ?? ''];
    if (event.ctrlKey && direction && this._getGroup()) {
      event.preventDefault();
      this._moveTAccount(direction);
    }
  }

  _moveTAccount(direction: MoveDirection): void {
    this._getGroup()?._arrangement.move(this, direction);
  }

  /** A title that is cut off is told in full. */
  _setupTooltips(): void {
    for (const name of ['Title', 'TitleWithSubtitle', 'Subtitle']) {
      const element = this.getDomRef()?.querySelector<HTMLElement>(
        `.kawSuiteUiCommonsAccountHeader${name}`,
      );
      if (element && element.scrollHeight > element.clientHeight) {
        element.title = element.textContent ?? '';
      }
    }
  }
}
export default TAccount;
