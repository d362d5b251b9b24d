/*
 * Builds a toolbar from what the builder offers at the time of the call: a button for each basic
 * operator, then menus for the other operators, the variables and the functions. Every press
 * passes a key to the insert callback, which does the writing. Later changes to the builder don't
 * reach a toolbar that is already built.
 */
import { Menu } from '../../../../m/Menu.ts';
import { MenuButton } from '../../../../m/MenuButton.ts';
import { MenuItem } from '../../../../m/MenuItem.ts';
import { OverflowToolbar } from '../../../../m/OverflowToolbar.ts';
import type { CalculationBuilder } from '../CalculationBuilder.ts';
import library from '../library.ts';
import getText from '../util/getText.ts';
import operatorButton from './popover/operatorButton.ts';

interface Entry {
  key: string;
  title: string;
}

/** Buttons and menus that write what an expression can be made of into its text. */
function createInputToolbar(
  builder: CalculationBuilder,
  insert: (key: string) => void,
): OverflowToolbar {
  // Takes the keys of an operator table and keeps those that the builder accepts as operators, so
  // the ones it rejects get neither a button nor a menu entry.
  const allowed = (operators: object) =>
    Object.keys(operators).filter((key) => builder._isOperator(key));
  const toolbar = new OverflowToolbar();
  for (const key of allowed(library.CalculationBuilderBasicOperator)) {
    toolbar.addContent(operatorButton(key, key, () => insert(key)).setType('Transparent'));
  }

  const operators = [
    ...allowed(library.CalculationBuilderComparisonOperator),
    ...allowed(library.CalculationBuilderLogicalOperator),
  ].map((key) => ({ key, title: key }));
  const variables = builder
    .getVariables()
    .map((variable) => ({ key: variable.getKey(), title: variable._getLabel() }));
  const menus: [textKey: string, entries: Entry[]][] = [
    ['OPERATORS', [...operators, ...builder._getCustomOperators()]],
    ['VARIABLES', variables],
    ['FUNCTIONS', builder._getAllFunctions()],
  ];
  // A menu without entries gets no button. An entry whose title is empty shows its key instead.
  for (const [textKey, entries] of menus.filter(([, { length }]) => length > 0)) {
    const items = entries.map(({ key, title }) =>
      new MenuItem({ press: () => insert(key) }).setText(title || key),
    );
    const button = new MenuButton({ type: 'Transparent', menu: new Menu({ items }) });
    toolbar.addContent(button.setText(getText(`CALCULATION_BUILDER_${textKey}_TITLE`)));
  }
  return toolbar;
}
export default createInputToolbar;
