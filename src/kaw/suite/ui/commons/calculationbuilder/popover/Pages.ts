/*
 * Builds the pages of one NavContainer on which a part of an expression is picked, and turns to
 * the one that fits the part being edited. The constructor makes them all once, from the
 * functions, variables, groups and operators that the builder has at that moment. Each page but
 * the main one adds a link to a list on the main page. A press hands a kind and a key to the
 * `choose` callback and changes nothing here. `show` can run again and again: it resets the error
 * strips and selections of all pages, then navigates by page id.
 */
import { FlexBox } from '../../../../../m/FlexBox.ts';
import { Label } from '../../../../../m/Label.ts';
import { List } from '../../../../../m/List.ts';
import { MessageStrip } from '../../../../../m/MessageStrip.ts';
import { NavContainer } from '../../../../../m/NavContainer.ts';
import { Page } from '../../../../../m/Page.ts';
import { StandardListItem } from '../../../../../m/StandardListItem.ts';
import type { Control } from '../../../../../ui/core/Control.ts';
import type { CalculationBuilder } from '../../CalculationBuilder.ts';
import type { CalculationBuilderItem } from '../../CalculationBuilderItem.ts';
import type { CalculationBuilderVariable } from '../../CalculationBuilderVariable.ts';
import { ControlProxy } from '../../ControlProxy.ts';
import library, { type CalculationBuilderItemKind } from '../../library.ts';
import getText from '../../util/getText.ts';
import withTexts from '../../util/withTexts.ts';
import type { Choose } from './ItemChoice.ts';
import operatorButton from './operatorButton.ts';
import { VariableList } from './VariableList.ts';

/** The ends of the pages' ids. No key of a group can spell them, since its colons are encoded. */
const CalculationBuilderPopoverId = {
  PAGE_MAIN: '-page:main',
  PAGE_FUNCTIONS: '-page:functions',
  PAGE_VARIABLE: '-page:variables',
  PAGE_OPERATORS: '-page:operators',
} as const;

const { PAGE_MAIN, PAGE_FUNCTIONS, PAGE_VARIABLE, PAGE_OPERATORS } = CalculationBuilderPopoverId;

/** What a part of an expression can be, on pages: the main one leads to the others. */
export class Pages {
  readonly container = new NavContainer();
  /**
   * Begins the id of each page, so the ids built here and those looked up in `#findPage` must both
   * start with it.
   */
  readonly #id: string;
  readonly #builder: CalculationBuilder;
  readonly #choose: Choose;
  readonly #links = new List();
  /**
   * One strip for each page, the main one included, filled by `#addPage`.
   */
  readonly #errorStrips: MessageStrip[] = [];
  /**
   * Holds the lists made here, not the custom views of groups. `#showVariable` relies on that to
   * tell whether a variable is shown by the application instead.
   */
  readonly #variableLists: VariableList[] = [];
  /**
   * Stays undefined when the builder has no functions, as there is no page for them then.
   */
  #functionList: List | undefined;

  constructor(id: string, builder: CalculationBuilder, choose: Choose, literal: FlexBox) {
    this.#id = id;
    this.#builder = builder;
    this.#choose = choose;
    // The order of these calls is the order of the links on the main page: functions, ungrouped
    // variables, the groups, operators.
    this.#addMainPage(literal);
    this.#addFunctionsPage();
    this.#addVariablePages();
    this.#addOperatorsPage();
  }

  /**
   * Reaches the rows that a search has taken out of their list, which destroying the pages would
   * miss. It leaves `container` itself alone.
   */
  destroy(): void {
    for (const list of this.#variableLists) {
      list.destroy();
    }
  }

  /**
   * Also false while the container has no current page.
   */
  isMain(): boolean {
    return this.container.getCurrentPage()?.getId() === this.#id + PAGE_MAIN;
  }

  /** Turns to the page of the item that is to be edited, and shows it there as the chosen one. */
  show(item: CalculationBuilderItem | undefined): void {
    const error = item?._getItemError();
    // Every strip gets the same state, so the error is there whichever page is turned to, and an
    // item without an error clears what the last one left.
    for (const strip of this.#errorStrips) {
      strip.setVisible(!!error);
      strip.setText(
        error ? `${getText('CALCULATION_BUILDER_INCORRECT_SYNTAX')} ${error.title}` : '',
      );
    }
    // Both calls run for every item, even one that is neither. An undefined key clears the
    // selection that an earlier item left on a page.
    this.#showVariable(item?.getVariable()?.getKey());
    this.#showFunction(item?._isFunction() ? item.getKey() : undefined);

    const target = this.#findPage(item);
    // Going back to the main page first keeps the way back short. From the functions to the
    // operators it goes functions, main, operators, so the back button of the operators leads to
    // the main page and not to the functions. Nothing moves when the target is already open.
    if (this.container.getCurrentPage()?.getId() !== target) {
      this.container.backToPage(this.#id + PAGE_MAIN);
      if (target !== this.#id + PAGE_MAIN) {
        this.container.to(target, 'show');
      }
    }
  }

  /**
   * A variable is tested first, then a function, then a secondary operator. Whatever is left, such
   * as a literal, a basic operator or no item at all, belongs to the main page.
   */
  #findPage(item: CalculationBuilderItem | undefined): string {
    const variable = item?.getVariable();
    if (variable) {
      // Without a group the key is undefined and the id is that of the page for ungrouped
      // variables. `#addVariablePages` sorts by the same `#getGroupOf`, so the two agree.
      return this.#getGroupPage(this.#getGroupOf(variable)?.getKey());
    }
    if (item?._isFunction()) {
      return this.#id + PAGE_FUNCTIONS;
    }
    return this.#id + (item?._isSecondaryOperator() ? PAGE_OPERATORS : PAGE_MAIN);
  }

  #showVariable(key: string | undefined): void {
    // `map` comes before `includes` so that every list runs its `show`, which empties its search
    // and drops its old selection. `some` would stop at the first hit and leave the later lists as
    // they were.
    const isListed = this.#variableLists.map((list) => list.show(key)).includes(true);
    if (key && !isListed) {
      // it is in a view of the application
      for (const group of this.#builder.getGroups()) {
        // Every group is told, not just the variable's own, so a listener has to cope with keys it
        // does not know.
        group.fireSetSelection({ key });
      }
    }
  }

  #showFunction(key: string | undefined): void {
    const rows = this.#functionList?.getItems() ?? [];
    this.#functionList?.removeSelections(true);
    // Keys are compared without regard to case, so "SUM" finds the row of "sum". An undefined key
    // equals no row, which leaves the list without a selection.
    rows
      .find((row) => row.data('functionKey').toLowerCase() === key?.toLowerCase())
      ?.setSelected(true);
  }

  // the pages

  #addMainPage(literal: FlexBox): void {
    const operators = new FlexBox({ renderType: 'Bare', width: '100%' });
    operators.addStyleClass('kawCalculationBuilderItemPopupOperators');
    operators.addStyleClass('kawCalculationBuilderItemPopupOptionItem');
    // The key serves as the button's text as well.
    for (const key of this.#allowed(library.CalculationBuilderBasicOperator)) {
      operators.addItem(operatorButton(key, key, () => this.#choose({ type: 'Operator', key })));
    }
    const both = new FlexBox({ alignItems: 'Start', direction: 'Column' });
    both.addItem(operators).addItem(literal);
    both.addStyleClass('kawCalculationBuilderItemPopupOperatorsAndInputWrapper');
    // `#links` is still empty here. The pages added afterwards fill it through `#addPage`.
    this.#addPage(PAGE_MAIN, '', [both, this.#links]);
  }

  #addFunctionsPage(): void {
    const rows = this.#builder._getAllFunctions().map(({ key, title, description, type }) => {
      const row = new StandardListItem({ type: 'Active', wrapping: true });
      row.setTitle(title).setDescription(description).data('functionKey', key);
      // The kind comes from the function's own entry, not from a fixed "Function".
      return row.attachPress(() => this.#choose({ type, key }));
    });
    if (rows.length > 0) {
      this.#functionList = new List({ mode: 'SingleSelectMaster', items: rows });
      // A selection is passed on as a press of the row, so `choose` is called from one place, the
      // row's press handler.
      this.#functionList.attachSelectionChange((event) =>
        (event.getParameter('listItem') as StandardListItem).firePress(),
      );
      const title = getText('CALCULATION_BUILDER_FUNCTIONS_TITLE');
      this.#addPage(PAGE_FUNCTIONS, title, [this.#functionList]);
    }
  }

  #addVariablePages(): void {
    const variables = this.#builder.getVariables();
    // Variables that name a group the builder does not have count as ungrouped too. Otherwise they
    // would be on no page.
    const ungrouped = variables.filter((variable) => !this.#getGroupOf(variable));
    if (ungrouped.length > 0) {
      const title = getText('CALCULATION_BUILDER_VARIABLES_TITLE');
      this.#addPage(PAGE_VARIABLE, title, this.#listVariables(ungrouped));
    }
    for (const group of this.#builder.getGroups()) {
      const own = variables.filter((variable) => this.#getGroupOf(variable) === group);
      const view = group.getCustomView();
      // A group with a view of its own shows that view alone. Its variables get no `VariableList`,
      // which is why `#showVariable` has to fire an event for them.
      const content = view ? [new ControlProxy({ control: view })] : this.#listVariables(own);
      // `#getGroupPage` answers a full id, while `#addPage` puts the prefix on itself. The prefix
      // is cut off here so that it does not appear twice.
      const suffix = this.#getGroupPage(group.getKey()).slice(this.#id.length);
      const link = this.#addPage(suffix, group._getTitle(), content);
      link.setDescription(group.getDescription()).setIcon(group.getIcon());
    }
  }

  #listVariables(variables: CalculationBuilderVariable[]): Control[] {
    const variableList = new VariableList(variables, this.#choose);
    this.#variableLists.push(variableList);
    return [variableList.searchField, variableList.list];
  }

  #addOperatorsPage(): void {
    const builder = this.#builder;
    // These operators have no title of their own, so the key is shown. Custom operators bring
    // both.
    const namesOf = (operators: object) =>
      this.#allowed(operators).map((key) => ({ key, title: key }));
    const sections = [
      this.#createSection(
        'COMPARISON_TITLE_SELECT',
        'Operator',
        builder.getAllowComparisonOperators()
          ? namesOf(library.CalculationBuilderComparisonOperator)
          : [],
      ),
      this.#createSection(
        'LOGICAL_TITLE_SELECT',
        'Operator',
        builder.getAllowLogicalOperators()
          ? namesOf(library.CalculationBuilderLogicalOperator)
          : [],
      ),
      this.#createSection('OPERATORS_TITLE', 'CustomOperator', builder._getCustomOperators()),
    ].flat();
    // `flat` has dropped the empty sections, so a builder that allows none of these operators gets
    // neither the page nor its link.
    if (sections.length > 0) {
      this.#addPage(PAGE_OPERATORS, getText('CALCULATION_BUILDER_OPERATORS_TITLE'), sections);
    }
  }

  /** Nothing where there are no operators. */
  #createSection(
    titleKey: string,
    type: CalculationBuilderItemKind,
    operators: { key: string; title: string }[],
  ): FlexBox[] {
    if (operators.length === 0) {
      return [];
    }
    const title = withTexts(new Label({ width: '100%' }), {
      text: `CALCULATION_BUILDER_${titleKey}`,
    });
    const section = new FlexBox({ renderType: 'Bare', width: '100%' });
    section.addItem(title.addStyleClass('kawUiTinyMarginBottom'));
    section.addStyleClass('kawCalculationBuilderItemPopupOptionItem');
    for (const { key, title: text } of operators) {
      const button = operatorButton(key, text, () => this.#choose({ type, key }));
      section.addItem(button.addStyleClass('kawCalculationBuilderPopoverOperatorsButton'));
    }
    return [section];
  }

  /** Answers the row of the main page that leads to it. */
  #addPage(suffix: string, title: string, content: Control[]): StandardListItem {
    const id = this.#id + suffix;
    const isMain = suffix === PAGE_MAIN;
    const errorStrip = new MessageStrip({ type: 'Error', showIcon: true, visible: false });
    this.#errorStrips.push(errorStrip);

    const page = new Page(id, { showHeader: !isMain, showNavButton: !isMain, showFooter: false });
    // Going back follows the container's history. `show` arranges that history so that the main
    // page comes before the target.
    page.setTitle(title).attachNavButtonPress(() => this.container.back());
    for (const control of [errorStrip, ...content]) {
      page.addContent(control);
    }
    this.container.addPage(page);

    // A link is made for the main page too, so that the method always has a row to answer, but it
    // is not put into the list.
    const link = new StandardListItem({ type: 'Navigation' }).setTitle(title);
    link.attachPress(() => this.container.to(id, 'show'));
    if (!isMain) {
      this.#links.addItem(link);
    }
    return link;
  }

  /**
   * Takes the names of an enumeration's members, not their values, and keeps those that the
   * builder permits.
   */
  #allowed(operators: object): string[] {
    return Object.keys(operators).filter((key) => this.#builder._isTokenAllowed(key));
  }

  /**
   * Undefined both for a variable without a group and for one whose group is not among the
   * builder's.
   */
  #getGroupOf(variable: CalculationBuilderVariable) {
    const key = variable.getGroup();
    return key ? this.#builder.getGroups().find((group) => group.getKey() === key) : undefined;
  }

  /** Ids hold no blanks, for one. */
  #getGroupPage(key: string | undefined): string {
    // Each character other than a letter, digit, underscore, dot or hyphen becomes its hexadecimal
    // code between colons: "My group" gives "My:20:group". A colon becomes ":3a:", so a key that
    // already reads "My:20:group" gets a different id.
    return (
      this.#id +
      (key?.replace(/[^\w.-]/g, (character) => `:${character.charCodeAt(0).toString(16)}:`) ??
        PAGE_VARIABLE)
    );
  }
}

export default Pages;
