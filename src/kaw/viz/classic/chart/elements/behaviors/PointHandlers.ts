import pointerInUse from '../../../../framework/common/util/pointerInUse.ts';
import type { InputEvent, Trigger } from '../../../behaviors/contract.ts';
import GlobalConstants from '../../../modules/GlobalConstants.ts';
import type Interaction from './Interaction.ts';

const { KEY } = GlobalConstants.TRIGGER;

/** Clicks on data points and beside them, and the pointer on its way over them. */
export class PointHandlers {
  private readonly _interaction: Interaction;
  private _hovered: Element | null = null;
  /** A click has just taken it out of the selection, so it tells nothing until the pointer has left it. */
  private _isSilent = false;

  constructor(interaction: Interaction) {
    this._interaction = interaction;
  }

  all() {
    return {
      [KEY.CLICK_ON_DATAPOINT]: (event: InputEvent, trigger: Trigger) =>
        this._click(event, trigger),
      [KEY.CLICK_ON_NON_DATAPOINT]: () => this._clickElsewhere(),
      [KEY.HOVER_ON_DATAPOINT]: (event: InputEvent) => this._hover(event),
      [KEY.HOVER_ON_NON_DATAPOINT]: () => this.leave(),
    };
  }

  /** The pointer is known to be there. */
  rest(point: Element): void {
    this._hovered = point;
  }

  /** The pointer is over no data point, or does something else there. */
  leave(): void {
    this._isSilent = false;
    this._unhighlight();
    this._interaction.hideDetail('infoMode');
  }

  /** Points that are drawn anew have no pointer over them yet. */
  reset(): void {
    this._hovered = null;
    this._isSilent = false;
  }

  private _click({ data }: InputEvent, trigger: Trigger): void {
    const interaction = this._interaction;
    const { currentTarget, point, ctrlKey } = data;
    const node = currentTarget!;
    const wasSelected = interaction.isSelected(node);
    if (!interaction.properties().selectability.plotStdSelection) {
      return;
    }

    interaction.processTargetsSelection(node, trigger, ctrlKey);
    if (interaction.isSelected(node)) {
      interaction.showSelection(point!, node);
    } else if (pointerInUse.isFinger() && interaction._lastSelected.length > 0) {
      interaction.showCount();
    } else {
      interaction.hideDetail('actionMode');
      this._isSilent = wasSelected;
    }
  }

  private _clickElsewhere(): void {
    if (!this._interaction.properties().holdSelection) {
      this._interaction.clearSelection();
    }
  }

  private _hover({ data }: InputEvent): void {
    const interaction = this._interaction;
    const node = data.currentTarget!;
    const isSelected = interaction.isSelected(node);
    const isNew = node !== this._hovered;
    if (pointerInUse.isFinger()) {
      return;
    }

    if (isNew) {
      this._unhighlight();
      this._isSilent = false;
      this._hovered = node;
      interaction.runDecoration('highlightByHover', node, isSelected);
    }
    if (isNew || !(isSelected || this._isSilent)) {
      interaction.showDetail(node, isSelected ? 'actionMode' : 'infoMode', data.point!);
    }
  }

  private _unhighlight(): void {
    const interaction = this._interaction;

    if (this._hovered) {
      interaction.runDecoration(
        'unhighlight',
        this._hovered,
        interaction.isSelected(this._hovered),
        interaction._lastSelected.length === 0,
      );
      this._hovered = null;
    }
  }
}

export default PointHandlers;
