/*
 * Shows groups of accounts under a toolbar with title, total and settings, and switches between
 * the accounts and a table of postings. The total is added up from the groups on demand and kept
 * in _total; _valueChanged and each rendering drop it and write label and sum anew. A changed
 * value also refills the panel's own table by way of a timer. Which properties of postings are
 * visible is kept by key, so that postings that come later can follow the user's choice.
 */
import '../library.ts';
import { Timers } from '../../../../base/util/Timers.ts';
import { Button } from '../../../../m/Button.ts';
import { OverflowToolbar } from '../../../../m/OverflowToolbar.ts';
import { OverflowToolbarLayoutData } from '../../../../m/OverflowToolbarLayoutData.ts';
import { Panel } from '../../../../m/Panel.ts';
import { SegmentedButton } from '../../../../m/SegmentedButton.ts';
import { SegmentedButtonItem } from '../../../../m/SegmentedButtonItem.ts';
import { Text } from '../../../../m/Text.ts';
import { Title } from '../../../../m/Title.ts';
import { ToolbarSpacer } from '../../../../m/ToolbarSpacer.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import getText from '../util/getText.ts';
import withTexts from '../util/withTexts.ts';
import decimals from './decimals.ts';
import isWhole from './isWhole.ts';
import openSettingsDialog from './openSettingsDialog.ts';
import postingTable from './postingTable.ts';
import type { TAccountGroup } from './TAccountGroup.ts';
import type { TAccountItem } from './TAccountItem.ts';
import TAccountPanelRenderer from './TAccountPanelRenderer.ts';
import TAccountUtils from './TAccountUtils.ts';
import totalOf, { type Total } from './totalOf.ts';

const GROUP = 'kaw.suite.ui.commons.taccount.TAccountGroup';

/** Groups of accounts with their total, as accounts or as one table. */
export class TAccountPanel extends Panel {
  static {
    declareClass(this, 'kaw.suite.ui.commons.taccount.TAccountPanel', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          title: { type: 'string', group: 'Misc', defaultValue: '' },
          /** Of all amounts in it. */
          maxFractionDigits: { type: 'int', group: 'Misc', defaultValue: 0 },
          showOverlay: { type: 'boolean', group: 'Misc', defaultValue: false },
        },
        aggregations: {
          /** Without one, all postings are listed. */
          table: { type: 'kaw.ui.core.Control', multiple: false },
          /** Each panel makes its own. */
          headerToolbar: { type: 'kaw.m.Toolbar', multiple: false, visibility: 'hidden' },
          _postings: { type: 'kaw.m.Table', multiple: false, visibility: 'hidden' },
        },
        events: {
          stateChanged: {
            parameters: { state: 'kaw.suite.ui.commons.taccount.TAccountPanelState' },
          },
        },
      },
      renderer: TAccountPanelRenderer,
    });
  }

  /**
   * _setPropertiesVisibility turns this into a style class of the panel, so a new value shows once
   * that method has run.
   */
  declare _bDisplayLabels: boolean;
  declare _isTableShown: boolean;
  /**
   * Undefined means that it has to be added up again, which getSum does at its next call.
   */
  declare _total: Total | undefined;
  declare _title: Title;
  declare _totalLabel: Text;
  declare _totalText: Text;
  declare _timers: Timers;
  /** Of the properties of postings, by their keys, once the user has chosen. */
  declare _visibility: ReadonlyMap<string, boolean>;
  /** Properties that follow the user's choice already. The application may change them afterwards. */
  declare _settled: WeakSet<object>;

  constructor(...args: Arguments<TAccountPanel>) {
    super(...args);
  }

  override init(): void {
    super.init?.();
    this._bDisplayLabels = true;
    this._isTableShown = false;
    this._visibility = new Map();
    this._settled = new WeakSet();
    this._timers = new Timers();
    // setTitle and _setTotalBalanceTitle write to the controls that are made here, so neither can
    // run before this.
    this._createToolbar();
  }

  override exit(): void {
    super.exit?.();
    // A refill of the table that is still waiting would otherwise run on a panel that has ended.
    this._timers.stopAll();
  }

  override onBeforeRendering(): void {
    super.onBeforeRendering?.();
    // Rendering starts from a fresh sum, even if nobody has called _valueChanged since the last
    // one.
    this._total = undefined;
    this._setTotalBalanceTitle();
  }

  setTitle(title: string): this {
    this._title.setText(title);
    return this.setProperty('title', title);
  }

  _getGroups(): TAccountGroup[] {
    // The content may hold other controls, too. They are drawn with the rest, but count neither
    // for the total nor for the list of postings.
    return this.getContent().filter((control) => control.isA(GROUP)) as TAccountGroup[];
  }

  // total

  /** The last page of a service may bring no group, but the total. */
  override updateAggregation(...args: Parameters<Panel['updateAggregation']>): void {
    super.updateAggregation(...args);
    this._valueChanged();
  }

  getSum(): Total {
    this._total ??= totalOf(
      this._getGroups().map((group) => group._getSum()),
      isWhole(this, 'content'),
    );
    return this._total;
  }

  _getSumText(): string {
    const { sum, measure, correct } = this.getSum();
    // The sign is left out because the label tells the side: a sum of -120 is shown as 120 beside
    // the label for debit. If the total is not correct, a dash takes the place of both amount and
    // measure.
    const amount = decimals.sign(sum) < 0 ? decimals.negate(sum) : sum;
    const digits = this.getMaxFractionDigits();
    return correct ? `${TAccountUtils.formatCurrency(amount, measure, digits)} ${measure}` : '-';
  }

  _valueChanged(): void {
    // The old sum has to go first, or getSum would hand it to the toolbar once more.
    this._total = undefined;
    this._setTotalBalanceTitle();
    // This concerns the table that the panel has made for itself. One that the application has set
    // is not touched.
    if (this.getAggregation('_postings')) {
      this._timers.restart('postings', () => this._listPostings());
    }
  }

  _setTotalBalanceTitle(): void {
    const { sum, correct } = this.getSum();
    // A total that is not correct counts as zero here and gets the neutral label. Credit is the
    // positive side: 50 leads to TACCOUNT_TOTALCREDIT, -50 to TACCOUNT_TOTALDEBIT.
    const sign = correct ? decimals.sign(sum) : 0;
    const key = sign === 0 ? 'TOTALBALANCE' : sign > 0 ? 'TOTALCREDIT' : 'TOTALDEBIT';
    this._totalLabel.setText(`${getText(`TACCOUNT_${key}`)}:`);
    this._totalText.setText(this._getSumText());
  }

  // toolbar

  private _createToolbar(): void {
    this._title = new Title(this.getId('toolbartitle'));
    this._totalLabel = new Text(this.getId('toolbarbalancelabel'), { wrapping: false });
    this._totalText = new Text(this.getId('toolbarsumtitle'), { wrapping: false });
    for (const part of [this._totalLabel, this._totalText]) {
      // Label and sum share a group, so that they move into the overflow area together.
      part.setLayoutData(new OverflowToolbarLayoutData({ group: 1 }));
    }
    this._totalLabel.addStyleClass('kawSuiteUiCommonsAccountPanelLabel');
    this._totalText.addStyleClass('kawSuiteUiCommonsAccountPanelSum');

    // The key travels with the item as custom data and comes back as the state in selectionChange.
    // In upper case it also picks the tooltip: Table leads to TACCOUNT_TABLE.
    const toItem = (key: string, icon: string) =>
      withTexts(new SegmentedButtonItem({ icon }), {
        tooltip: `TACCOUNT_${key.toUpperCase()}`,
      }).data('key', key) as SegmentedButtonItem;
    const switcher = new SegmentedButton(this.getId('toolbarswitcher'), {
      ariaLabelledBy: [this._totalLabel, this._totalText],
      items: [
        toItem('Default', 'kaw-icon://screen-split-two'),
        toItem('Table', 'kaw-icon://table-chart'),
      ],
      selectionChange: (event) => {
        const state = event.getParameter('item').data('key');
        // The switch comes before the event, so that listeners find the panel in its new state.
        this.switchContent(state === 'Table');
        this.fireStateChanged({ state });
      },
    });
    const settings = withTexts(
      new Button(this.getId('toolbarsettings'), {
        icon: 'kaw-icon://action-settings',
        press: () => this.openSettings(),
      }),
      { tooltip: 'TACCOUNT_SETTINGS' },
    );
    const spacer = new ToolbarSpacer(this.getId('toolbarspacer'));
    const all = [this._title, spacer, this._totalLabel, this._totalText, switcher, settings];
    this.setHeaderToolbar(new OverflowToolbar({ content: all }));
  }

  switchContent(isTableShown: boolean): void {
    this._isTableShown = isTableShown;
    // The panel's own table is given up at each switch and made anew when it is needed, so it
    // starts from the postings of that moment.
    this.destroyAggregation('_postings', true);
    // If the application has set a table, none is made, since the renderer prefers that one.
    if (isTableShown && !this.getTable()) {
      this.setAggregation('_postings', postingTable.create(), true);
      this._listPostings();
    }
    this.invalidate();
  }

  private _listPostings(): void {
    // When the timer runs, the table may be gone because the user has switched back to the
    // accounts.
    const table = this.getAggregation('_postings');
    if (table) {
      postingTable.fill(table, this._getGroups());
    }
  }

  // what is told of postings

  openSettings(): void {
    openSettingsDialog(this);
  }

  private _getItems(): TAccountItem[] {
    // The order is that of the groups and their accounts, with debit before credit in each
    // account. It decides which property wins in _getPropertyKeys when several share a key.
    const accounts = this._getGroups().flatMap((group) => group.getAccounts());
    return accounts.flatMap((account) => [...account.getDebit(), ...account.getCredit()]);
  }

  /** With the labels by which users know them. */
  _getPropertyKeys(): Map<string, { label: string; isVisible: boolean }> {
    // Many postings can have a property of the same key; the last one gives label and visibility.
    // A missing key counts as the empty one, as it does in _showChosenProperties.
    const properties = this._getItems().flatMap((item) => item.getProperties());
    return new Map(
      properties.map((property) => [
        property.getKey() ?? '',
        { label: property.getLabel() ?? '', isVisible: property.getVisible() },
      ]),
    );
  }

  _setPropertiesVisibility(settings: ReadonlyMap<string, { getVisible(): boolean }>): void {
    this.toggleStyleClass('kawSuiteUiCommonsAccountPanelWithoutLabels', !this._bDisplayLabels);
    this._visibility = new Map([...settings].map(([key, entry]) => [key, entry.getVisible()]));
    // This has to happen before the properties are shown. Those that followed an earlier choice
    // are still noted as settled and would be skipped, so the new choice would not reach them.
    this._settled = new WeakSet();
    const items = this._getItems();
    this._showChosenProperties(items);
    for (const item of items) {
      item._refreshAriaLabel();
    }
  }

  /** What the user has chosen holds for postings that come later, too. */
  _showChosenProperties(items: TAccountItem[]): void {
    const properties = items.flatMap((item) => item.getProperties());
    for (const property of properties.filter((each) => !this._settled.has(each))) {
      // A key for which nothing was chosen leaves the property as it is. Once settled, the
      // property is passed over, so a later change by the application stays until the user chooses
      // again.
      property.setVisible(this._visibility.get(property.getKey() ?? '') ?? property.getVisible());
      this._settled.add(property);
    }
  }
}
export default TAccountPanel;
