/*
 * Lets the user choose, change or delete one item of an expression in a popover. Opening records
 * the item and the position, creates the controls if needed, and brings field, pages and buttons
 * in line with them. A choice from the pages or the literal field ends in a replacement of tokens
 * in the strip, followed by its change event. The controls are reused between openings, so nothing
 * may rely on their earlier state.
 */
import { Button } from '../../../../m/Button.ts';
import { Popover } from '../../../../m/Popover.ts';
import { Toolbar } from '../../../../m/Toolbar.ts';
import { ToolbarSpacer } from '../../../../m/ToolbarSpacer.ts';
import type { CalculationBuilderExpression } from '../CalculationBuilderExpression.ts';
import type { CalculationBuilderItem } from '../CalculationBuilderItem.ts';
import getText from '../util/getText.ts';
import withTexts from '../util/withTexts.ts';
import parameterTemplate from './parameterTemplate.ts';
import type { ItemChoice } from './popover/ItemChoice.ts';
import { LiteralField } from './popover/LiteralField.ts';
import { Pages } from './popover/Pages.ts';

export interface DialogSettings {
  opener: CalculationBuilderItem | HTMLElement;
  /** The item to change. Without one, the choice is added. */
  currentItem?: CalculationBuilderItem;
  /** The delimiter at which it is added; by default the last one. */
  index?: number;
}

interface Content {
  popover: Popover;
  pages: Pages;
  literal: LiteralField;
  confirmButton: Button;
  deleteButton: Button;
}

/** Offers what a part of the expression can be. It is made when it first opens. */
export class ItemPopover {
  readonly #strip: CalculationBuilderExpression;
  #content: Content | undefined;
  #currentItem: CalculationBuilderItem | undefined;
  #index: number | undefined;

  constructor(strip: CalculationBuilderExpression) {
    this.#strip = strip;
  }

  open({ opener, currentItem, index }: DialogSettings): void {
    // Set before the content is made or refreshed, because the literal field and the buttons take
    // their state from it.
    this.#currentItem = currentItem;
    this.#index = index;
    this.#content ??= this.#create();

    const { popover, pages, deleteButton } = this.#content;
    this.#showLiteral();
    pages.show(currentItem);
    deleteButton.setEnabled(!!currentItem);
    this.#updateConfirmButton();
    popover.openBy(opener);
  }

  close(): void {
    this.#content?.popover.close();
  }

  isOpen(): boolean {
    return !!this.#content?.popover.isOpen();
  }

  /**
   * Forgetting the content lets isOpen answer false, and a later opening would create everything
   * anew.
   */
  destroy(): void {
    this.#content?.pages.destroy();
    this.#content?.popover.destroy();
    this.#content = undefined;
  }

  /** Functions bring their parameters, unless they take the place of something that has its own. */
  #choose({ key, type }: ItemChoice): void {
    const strip = this.#strip;
    const builder = strip._getBuilder();
    const item = this.#currentItem;
    const isFunction = type === 'Function' || type === 'CustomFunction';
    // A function chosen for a new place, or for an item without a key, brings the tokens of its
    // template. One that replaces an item with a key comes alone, so that parameters already there
    // are not doubled.
    const parameters =
      isFunction && !item?.getKey()
        ? parameterTemplate.toTokens(builder._getFunction(key)?.template)
        : [];
    // the kind counts where the key alone would stand for something else
    const token = { key, type: builder._getType(key) === type ? ('' as const) : type };
    // An item is replaced at its own place. A new one goes to the given delimiter, where 0 means
    // before the first item; without an index, it goes after the last.
    const index = item ? strip.indexOfItem(item) : (this.#index ?? strip.getItems().length);

    // The popover closes before the tokens change, so that it is not left open on an item that is
    // being replaced.
    this.close();
    strip._replaceTokens(index, item ? 1 : 0, [token, ...parameters]);
    strip._fireChange();
  }

  #deleteItem(): void {
    this.close();
    this.#strip._replaceTokens(this.#strip.indexOfItem(this.#currentItem!), 1, []);
    this.#strip._fireChange();
  }

  #isLiteral(): boolean {
    return this.#currentItem?._getKind() === 'Literal';
  }

  #showLiteral(): void {
    this.#content?.literal.show(this.#isLiteral() ? this.#currentItem : undefined);
  }

  /**
   * After opening or a change of page, only a valid literal that is being changed can be
   * confirmed, and only on the main page. For a new literal the button stays off until typing
   * reports a valid text.
   */
  #updateConfirmButton(): void {
    const { confirmButton, pages, literal } = this.#content!;
    confirmButton.setEnabled(this.#isLiteral() && pages.isMain() && literal.isValid());
  }

  #create(): Content {
    const strip = this.#strip;
    const builder = strip._getBuilder();
    const button = (key: string, press: () => void) =>
      new Button({ press }).setText(getText(`CALCULATION_BUILDER_${key}_BUTTON`));

    const submit = () => {
      // The field can submit without the button, so the button's state is checked here too.
      if (confirmButton.getEnabled() && literal.isValid()) {
        this.#choose({ type: 'Literal', key: literal.getLiteral() });
      }
    };
    const confirmButton = button('CONFIRM', submit).setType('Emphasized');
    const deleteButton = button('DELETE', () => this.#deleteItem());
    const closeButton = button('CLOSE', () => this.close());
    const literal = new LiteralField({
      id: strip.getId(),
      takesText: builder.getAllowStringLiterals(),
      // The builder decides what a number is, so the field accepts just what the expression would
      // later read as a literal.
      isNumber: (text) => builder._getType(text) === 'Literal',
      onTyped: (isValid) => confirmButton.setEnabled(isValid),
      onSubmit: submit,
    });
    const pages = new Pages(strip.getId(), builder, (choice) => this.#choose(choice), literal.box);
    pages.container.attachAfterNavigate(() => this.#updateConfirmButton());

    const popover = withTexts(
      new Popover({
        resizable: true,
        placement: 'VerticalPreferredBottom',
        contentWidth: '400px',
        contentHeight: '450px',
        content: pages.container,
        footer: new Toolbar({
          content: [new ToolbarSpacer(), confirmButton, deleteButton, closeButton],
        }),
        afterClose: () => {
          // takes back its error, which nobody could correct now; the next item may be there already
          this.#showLiteral();
          strip._insertButtons.reset();
          // A choice or deletion may have destroyed the item at which the popover opened, so the
          // strip has to find another place for the focus.
          if (this.#currentItem?.isDestroyed()) {
            strip._setCorrectFocus();
          }
        },
      }),
      { title: 'CALCULATION_BUILDER_DIALOG_TITLE' },
    );
    strip.addDependent(popover.addStyleClass('kawCalculationBuilderItemPopup'));
    return { popover, pages, literal, confirmButton, deleteButton };
  }
}

export default ItemPopover;
