/*
 * Builds the two pages of a thing inspector once, in the constructor, and afterwards only adjusts
 * them. `update` copies the inspector's settings into titles, header and buttons, then adds or
 * removes the settings buttons and divides the width between header and KPIs. Presses go the other
 * way: the buttons in the footers call the inspector or fire its event, passing the pressed button
 * along. Both pages have the same kinds of buttons, made per page name, while the two sheets exist
 * once and are shared.
 */
import { ActionSheet } from '../../../../m/ActionSheet.ts';
import { Bar } from '../../../../m/Bar.ts';
import { Button } from '../../../../m/Button.ts';
import { NavContainer } from '../../../../m/NavContainer.ts';
import { ObjectAttribute } from '../../../../m/ObjectAttribute.ts';
import { ObjectHeader } from '../../../../m/ObjectHeader.ts';
import { Page } from '../../../../m/Page.ts';
import { ScrollContainer } from '../../../../m/ScrollContainer.ts';
import { Grid } from '../../../../ui/layout/Grid.ts';
import { GridData } from '../../../../ui/layout/GridData.ts';
import { LinkActionSheet } from '../LinkActionSheet.ts';
import type { UnifiedThingInspector } from '../UnifiedThingInspector.ts';
import withTexts from '../util/withTexts.ts';

/** Which page a button stands on. */
export type PageName = 'master' | 'detail';

/** The columns, of twelve, that the header and the KPIs take on a wide page, by the number of KPIs. */
const SPANS = [
  [12, 12],
  [9, 3],
  [7, 5],
  [6, 6],
];

/**
 * The names also serve as the names of the fields that hold the pages and as prefixes of ids, as
 * in 'master-action-button'. Their order decides which footer gets which button.
 */
const PAGES: PageName[] = ['master', 'detail'];

/** The inner controls of a thing inspector: its two pages, and the sheets that their buttons open. */
export class InspectorPages {
  readonly container: NavContainer;
  readonly master: Page;
  readonly detail: Page;
  readonly header: ObjectHeader;
  readonly kpis: ScrollContainer;
  readonly facets: Grid;
  readonly actions: ActionSheet;
  readonly transactions: LinkActionSheet;
  private readonly inspector: UnifiedThingInspector;
  private readonly description: ObjectAttribute;
  private readonly actionButtons: Button[];
  private readonly transactionButtons: Button[];

  constructor(inspector: UnifiedThingInspector) {
    const id = (suffix: string) => inspector.getId(suffix);
    this.inspector = inspector;
    this.description = new ObjectAttribute(id('description'));
    this.header = new ObjectHeader(id('header'), { attributes: this.description });
    // Stays hidden until `fitKpis` finds content in it.
    this.kpis = new ScrollContainer(id('kpi-scroll-container'), { visible: false });
    this.facets = new Grid(id('facets'), { defaultSpan: 'L12 M12 S12' });
    this.kpis.addStyleClass('kawSuiteUtiKpis');
    this.facets.addStyleClass('kawSuiteUtiFacets');
    this.actions = new ActionSheet(id('actions'), { placement: 'Top' });
    this.transactions = new LinkActionSheet(id('transactions'), { placement: 'Top' });

    // A control can have only one parent, so each footer needs buttons of its own. They must exist
    // before the footers, which pick them by index.
    this.actionButtons = PAGES.map((page) => this.createActionButton(page));
    this.transactionButtons = PAGES.map((page) => this.createTransactionButton(page));
    const [masterFooter, detailFooter] = PAGES.map(
      (page, index) =>
        new Bar(id(`${page}-footer`), {
          contentRight: [this.transactionButtons[index], this.actionButtons[index]],
        }),
    );
    this.master = new Page(id('master'), {
      content: [new Grid(id('header-grid'), { content: [this.header, this.kpis] }), this.facets],
      footer: masterFooter,
    });
    this.detail = new Page(id('detail'), {
      showNavButton: true,
      // `container` is assigned only after this page is built; the arrow function reads it when
      // the button is pressed.
      navButtonPress: () => this.container.back(),
      footer: detailFooter,
    });
    this.container = new NavContainer(id('nav-container'), { pages: [this.master, this.detail] });
  }

  /** Brings the pages in line with the inspector's settings. */
  update(): void {
    // The first page is titled by the kind of thing, the second by the thing's name, which the
    // header repeats.
    const { inspector } = this;
    this.master.setTitle(inspector.getTitle());
    this.detail.setTitle(inspector.getName());
    this.header.setTitle(inspector.getName()).setIcon(inspector.getIcon());
    this.description.setText(inspector.getDescription());
    for (const button of this.actionButtons) {
      button.setVisible(inspector.getActionsVisible());
    }
    for (const button of this.transactionButtons) {
      button.setVisible(inspector.getTransactionsVisible());
    }
    this.updateSettingsButtons();
    this.fitKpis();
  }

  private updateSettingsButtons(): void {
    for (const page of PAGES) {
      const footer = this[page].getFooter() as Bar;
      // The settings button has a fixed id, so a second one must not be created while the first
      // exists. A repeated update therefore keeps the button it finds, and hiding destroys it,
      // which frees the id for the next time.
      const hasContent = footer.getContentLeft().length > 0;
      if (!this.inspector.getConfigurationVisible()) {
        footer.destroyContentLeft();
      } else if (!hasContent) {
        footer.addContentLeft(this.createSettingsButton(page));
      }
    }
  }

  private fitKpis(): void {
    const count = this.kpis.getContent().length;
    // More than three KPIs use the last entry: two give 7 and 5 columns, five give 6 and 6. With
    // none, the header takes all 12 and the container is hidden.
    const [headerSpan, kpiSpan] = SPANS[Math.min(count, SPANS.length - 1)];
    this.kpis.setVisible(count > 0);
    if (count < 3) {
      this.kpis.addStyleClass('kawSuiteUtiKpiLT3');
    }
    for (const [control, spanL] of [
      [this.header, headerSpan],
      [this.kpis, kpiSpan],
    ] as const) {
      const data = control.getLayoutData();
      // Layout data is replaced only when the wide span differs, so an update with the same number
      // of KPIs keeps the existing object. On medium and small widths both controls take all
      // twelve columns and stand below each other.
      if (!(data instanceof GridData) || data.getSpanL() !== spanL) {
        control.destroyLayoutData().setLayoutData(new GridData({ spanL, spanM: 12, spanS: 12 }));
      }
    }
  }

  private createSettingsButton(page: PageName): Button {
    return withTexts(
      new Button(this.inspector.getId(`${page}-settings-button`), {
        icon: 'kaw-icon://action-settings',
        press: (event) => {
          // The event carries the pressed button as `caller`, so a listener can tell the pages
          // apart or open something beside it.
          this.inspector.fireConfigurationButtonPress({ caller: event.getSource() });
        },
      }),
      { tooltip: 'UNIFIEDTHINGINSPECTOR_FOOTER_BUTTON_SETTINGS_TOOLTIP' },
    );
  }

  private createActionButton(page: PageName): Button {
    return withTexts(
      new Button(this.inspector.getId(`${page}-action-button`), {
        // The sheet is not opened here: the inspector receives the button, as there is one on each
        // page for the same sheet.
        press: (event) => this.inspector._openActions(event.getSource()),
      }),
      { text: 'UNIFIEDTHINGINSPECTOR_BUTTON_ACTIONS' },
    );
  }

  private createTransactionButton(page: PageName): Button {
    return withTexts(
      new Button(this.inspector.getId(`${page}-transaction-button`), {
        press: (event) => this.inspector._openTransactions(event.getSource()),
      }),
      { text: 'UNIFIEDTHINGINSPECTOR_BUTTON_TRANSACTIONS' },
    );
  }
}

export default InspectorPages;
