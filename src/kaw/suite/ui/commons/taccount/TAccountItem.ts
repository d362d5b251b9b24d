import '../library.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import type { ManagedObject } from '../../../../ui/base/ManagedObject.ts';
import { Control } from '../../../../ui/core/Control.ts';
import readDate from '../../../../ui/core/date/readDate.ts';
import type { ControlEvent } from '../../../../ui/events/ControlEvent.ts';
import type { PropertyBinding } from '../../../../ui/model/PropertyBinding.ts';
import getText from '../util/getText.ts';
import decimals from './decimals.ts';
import highlight from './highlight.ts';
import type { TAccount } from './TAccount.ts';
import TAccountItemRenderer from './TAccountItemRenderer.ts';
import TAccountUtils from './TAccountUtils.ts';

const text = { type: 'string', group: 'Misc', defaultValue: null } as const;

/** A posting. */
export class TAccountItem extends Control {
  static {
    declareClass(this, 'kaw.suite.ui.commons.taccount.TAccountItem', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          /** A number, or a decimal text. */
          value: { type: 'any', group: 'Misc', defaultValue: 0 },
          /** Of the bar at its side: a colour with a meaning, any other, or a parameter of the theme. */
          color: text,
          /** Ties postings of several accounts together. */
          group: text,
          ariaLabel: text,
        },
        defaultAggregation: 'properties',
        aggregations: {
          properties: {
            type: 'kaw.suite.ui.commons.taccount.TAccountItemProperty',
            multiple: true,
            singularName: 'property',
          },
        },
      },
      renderer: TAccountItemRenderer,
    });
  }

  /** Its place on its side of the account. */
  declare _place: { isDebit: boolean; index: number; size: number } | undefined;

  constructor(...args: Arguments<TAccountItem>) {
    super(...args);
  }

  override exit(): void {
    highlight.forget(this);
  }

  /** The totals and the order of the postings are drawn by the account. */
  override invalidate(origin?: ManagedObject): void {
    super.invalidate(origin);
    this._getAccount()?.invalidate(this);
  }

  setValue(value: unknown): this {
    const former = decimals.sum(this.getValue());
    this.setProperty('value', value);
    const difference = decimals.sum(this.getValue(), decimals.negate(former));
    if (decimals.sign(difference) !== 0 || !decimals.isKnown(difference)) {
      this._getAccount()?._valueChanged(difference, this.sParentAggregationName === 'debit');
    }
    return this;
  }

  _getAccount(): TAccount | undefined {
    const parent = this.getParent();
    return parent?.isA('kaw.suite.ui.commons.taccount.TAccount') ? (parent as TAccount) : undefined;
  }

  /**
   * Of the first of its properties with this key, whatever its case. What is no date comes last. Where the
   * value is bound, the data tells the date if it can: its text is written for people, as "02.12.2026".
   */
  _getTime(key: string): number {
    const wanted = key.toLowerCase();
    const found = this.getProperties().find((one) => one.getKey()?.toLowerCase() === wanted);
    const binding = found?.getBinding('value') as PropertyBinding | undefined;
    const data = binding?.getInternalValue();
    // several parts make up their text alone
    const values = [Array.isArray(data) ? undefined : data, found?.getValue()];
    const times = values.map((value) => readDate((value ?? '') as Date | string).getTime());
    return times.find((time) => !Number.isNaN(time)) ?? Number.MAX_VALUE;
  }

  _getAmountText(): string {
    const account = this._getAccount();
    const unit = account?.getMeasureOfUnit() ?? '';
    const digits = account?._getMaxFractionDigits() ?? 0;
    return `${TAccountUtils.formatCurrency(this.getValue(), unit, digits)} ${unit}`;
  }

  _getAriaLabel(amount = this._getAmountText()): string {
    const own = this.getAriaLabel();
    if (own) {
      return own;
    }
    const side = getText(this._place?.isDebit ? 'TACCOUNT_DEBIT' : 'TACCOUNT_CREDIT');
    const facts = this.getProperties()
      .filter((property) => property.getVisible())
      .map((property) => `${property.getLabel() ?? ''}:${property.getValue() ?? ''} `);
    return `${side} ${getText('TACCOUNT_ITEM')} ${amount} ${facts.join('')}`;
  }

  _refreshAriaLabel(): void {
    this.getDomRef()?.setAttribute('aria-label', this._getAriaLabel());
  }

  /** The colour of its group is written out. */
  override onThemeChanged(): void {
    this.invalidate();
  }

  override ontap(event: ControlEvent): void {
    event.setMarked();
    highlight.toggle(this);
  }

  override onkawenter(): void {
    highlight.toggle(this);
  }

  override onkawspace(event: ControlEvent): void {
    event.preventDefault();
    highlight.toggle(this);
  }
}
export default TAccountItem;
