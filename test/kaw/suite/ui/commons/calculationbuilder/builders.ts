/** Calculation builders for tests, and what their users see and do. */
import { CalculationBuilder } from '../../../../../../src/kaw/suite/ui/commons/CalculationBuilder.ts';
import type { Settings } from '../../../../../../src/kaw/ui/base/declared.ts';
import { platform } from '../../../../../support/platform.ts';
import { show } from '../../../../m/popups/page.ts';

export function showBuilder(settings: Settings<CalculationBuilder>): Promise<CalculationBuilder> {
  return show(
    new CalculationBuilder({
      allowComparisonOperators: true,
      allowLogicalOperators: true,
      allowStringLiterals: true,
      ...settings,
    }),
  );
}

export const lineOf = (builder: CalculationBuilder) =>
  document.getElementById(`${builder.getId()}-input-input`)!;

export const tilesOf = (builder: CalculationBuilder) =>
  Array.from(builder.getDomRef()!.querySelectorAll<HTMLElement>('.kawCalculationBuilderItem'));

export const labelsOf = (builder: CalculationBuilder) =>
  tilesOf(builder).map((tile) => tile.textContent);

/** The places of the tiles and the texts of the spans that are marked as faulty. */
export const marksOf = (builder: CalculationBuilder) => ({
  tiles: tilesOf(builder).flatMap((tile, index) =>
    tile.matches('.kawCalculationBuilderItemErrorSyntax') ? index : [],
  ),
  spans: Array.from(lineOf(builder).children).flatMap((span) =>
    span.matches('.kawCalculationBuilderItemTextError') ? span.textContent : [],
  ),
});

/** Puts the text in place of the old one, with the caret at its end, as the browser does. */
export async function typeText(builder: CalculationBuilder, text: string): Promise<void> {
  const line = lineOf(builder);
  line.focus();
  line.textContent = text;
  document.getSelection()!.collapse(line.firstChild, text.length);
  line.dispatchEvent(new InputEvent('input', { bubbles: true }));
  await platform.flush();
}

/** The button or row with that text in the popup that is open. */
export function findInPopup(text: string): HTMLElement {
  const parts = document.querySelectorAll<HTMLElement>('.kawMPopover *, .kawMDialog *');
  const label = Array.from(parts).find(
    (part) => !part.children.length && part.textContent === text,
  );
  if (!label) {
    throw new Error(`No popup shows "${text}"`);
  }
  return label;
}
