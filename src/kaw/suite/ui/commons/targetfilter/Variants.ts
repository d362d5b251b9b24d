import { Button } from '../../../../m/Button.ts';
import { HBox } from '../../../../m/HBox.ts';
import { Select } from '../../../../m/Select.ts';
import { Item } from '../../../../ui/core/Item.ts';
import type { TargetFilter } from '../TargetFilter.ts';
import getText from '../util/getText.ts';
import withTexts from '../util/withTexts.ts';
import type { FiltersSet } from './filtersSets.ts';

export interface Variant {
  /** Position in the history of the quadrant that is to be restored next. */
  iQHIndex: number;
  /** The quadrants in the order in which they were used, and then all others. */
  aQuadrantsHistory: number[];
  /** The path of each quadrant's column. */
  aQuadrantsCBSelected: (string | undefined)[];
  links: FiltersSet;
}

export interface VariantData {
  sSelectedId?: string;
  /** What is to be restored of each quadrant: its column (2), its values (1), or nothing more. */
  steps?: (number | null)[];
  variants: Map<string, Variant>;
}

/** Keeps selections for as long as their target filter lives. */
export class Variants {
  readonly control: HBox;
  private readonly owner: TargetFilter;
  /** Shown when there is something to choose. */
  private readonly select: Select;
  private isOpening = false;

  constructor(owner: TargetFilter) {
    this.owner = owner;
    this.select = withTexts(
      new Select(owner.getId('variants'), {
        forceSelection: false,
        visible: false,
        width: '12rem',
        change: () => this.restore(this.select.getSelectedKey()),
      }),
      { tooltip: 'TARGETFILTER_VARIANTS_TEXT' },
    );
    const save = withTexts(
      new Button(owner.getId('save'), {
        icon: 'kaw-icon://save',
        type: 'Transparent',
        press: () => this.save(),
      }),
      { text: 'TARGETFILTER_VARIANT_SAVE_TEXT' },
    );
    this.control = new HBox({ visible: false, items: [this.select, save] });
    this.control.addEventDelegate({
      onAfterRendering: () => {
        if (this.isOpening) {
          this.isOpening = false;
          save.focus(); // brings it into view: the filter may be higher than the window
        }
      },
    });
  }

  toggle(): void {
    this.isOpening = !this.control.getVisible();
    this.control.setVisible(this.isOpening);
  }

  /** The user has selected something else, and may want to come back. */
  leave(): void {
    this.select.setSelectedItem(null);
  }

  private save(): void {
    const { owner, select } = this;
    const { variants } = owner._oVariants;
    const history = owner._aSelectionHistory;
    const key = String(variants.size + 1);
    variants.set(key, {
      iQHIndex: 0,
      aQuadrantsHistory: [
        ...history,
        ...[...owner._aQuadrants.keys()].filter((index) => !history.includes(index)),
      ],
      aQuadrantsCBSelected: owner._aQuadrants.map(({ _oColumn }) => _oColumn?.getPath()),
      links: owner._getFiltersSet(),
    });
    select.addItem(
      withTexts(new Item({ key }), { text: () => getText('TARGETFILTER_VARIANT_TEXT', [key]) }),
    );
    select.setVisible(true).setSelectedKey(key);
  }

  /** The quadrants follow one by one, as the service answers with their values. */
  private restore(key: string): void {
    const { owner } = this;
    const variant = owner._oVariants.variants.get(key);
    if (variant) {
      variant.iQHIndex = 0;
      owner._oVariants.sSelectedId = key;
      owner._oVariants.steps = owner._aQuadrants.map(() => 2);
      owner._clearSelection();
      owner._setVariantsFilterItems(variant.aQuadrantsHistory[0]);
    }
  }
}

export default Variants;
