/*
 * Extends the base header with a number block, a unit, a details line and a place for a micro
 * chart. The header's own properties are the source: before each rendering they are copied into
 * inner controls held in hidden aggregations. Side indicators are forwarded to the inner number
 * block and live there. The renderer and the list of label ids reach the inner controls through
 * the same getters, so both refer to the same objects.
 */
import type { Text } from '../../m/Text.ts';
import { declareClass } from '../../ui/base/declareClass.ts';
import type { Arguments } from '../../ui/base/declared.ts';
import coreLibrary from '../../ui/core/library.ts';
import { BaseHeader } from './BaseHeader.ts';
import NumericHeaderRenderer from './NumericHeaderRenderer.ts';
import { NumericIndicators } from './NumericIndicators.ts';
import innerText from './util/innerText.ts';

/**
 * Spread into the three inner aggregations below, so each holds a single control and stays out of
 * the public ones.
 */
const hidden = { multiple: false, visibility: 'hidden' } as const;

/** A card header with a big number, smaller ones beside it, and a line of details below. */
export class NumericHeader extends BaseHeader {
  static {
    declareClass(this, 'kaw.f.cards.NumericHeader', {
      metadata: {
        library: 'kaw.f',
        properties: {
          /** Stands beside the subtitle. */
          unitOfMeasurement: { type: 'string', defaultValue: '' },
          details: { type: 'string', defaultValue: '' },
          detailsMaxLines: { type: 'int', defaultValue: 1 },
          detailsState: { type: 'kaw.ui.core.ValueState', defaultValue: 'None' },
          /** These go to the numeric indicators. */
          number: { type: 'string', defaultValue: '' },
          numberSize: { type: 'string', defaultValue: 'L' },
          numberVisible: { type: 'boolean', defaultValue: true },
          scale: { type: 'string', defaultValue: '' },
          trend: { type: 'kaw.m.DeviationIndicator', defaultValue: 'None' },
          state: { type: 'kaw.m.ValueColor', defaultValue: 'Neutral' },
          sideIndicatorsAlignment: {
            type: 'kaw.f.cards.NumericHeaderSideIndicatorsAlignment',
            defaultValue: 'Begin',
          },
        },
        aggregations: {
          sideIndicators: {
            type: 'kaw.f.cards.NumericSideIndicator',
            multiple: true,
            singularName: 'sideIndicator',
            forwarding: { getter: '_getNumericIndicators', aggregation: 'sideIndicators' },
          },
          microChart: { type: 'kaw.ui.core.Control', multiple: false },
          _unitOfMeasurement: { type: 'kaw.m.Text', ...hidden },
          _details: { type: 'kaw.m.Text', ...hidden },
          _numericIndicators: { type: 'kaw.f.cards.NumericIndicators', ...hidden },
        },
      },
      renderer: NumericHeaderRenderer,
    });
  }

  constructor(...args: Arguments<NumericHeader>) {
    super(...args);
  }

  /**
   * The base class prepares its own part first. After that the header's values overwrite those of
   * the inner controls, so a number set directly on the inner block lasts only until the next
   * rendering.
   */
  override onBeforeRendering(): void {
    super.onBeforeRendering();
    this._getUnitOfMeasurement().setText(this.getUnitOfMeasurement());
    this._updateDetails();
    this._getNumericIndicators()
      .setNumber(this.getNumber())
      .setNumberSize(this.getNumberSize())
      .setScale(this.getScale())
      .setTrend(this.getTrend())
      .setState(this.getState())
      .setSideIndicatorsAlignment(this.getSideIndicatorsAlignment())
      .setNumberVisible(this.getNumberVisible());
  }

  _getUnitOfMeasurement(): Text {
    const unit = innerText(this, 'unitOfMeasurement', 'kawFCardHeaderUnitOfMeasurement');
    return unit.setWrapping(false);
  }

  _getDetails(): Text {
    return innerText(this, 'details', 'kawFCardHeaderDetails');
  }

  /**
   * Creates the block on the first call and stores it, so later calls find the same one and its
   * derived id is used only once. The forwarding of sideIndicators names this getter, so the block
   * may be needed before the first rendering.
   */
  _getNumericIndicators(): NumericIndicators {
    let indicators = this.getAggregation('_numericIndicators');
    if (!indicators) {
      indicators = new NumericIndicators(this.getId('indicators'));
      this.setAggregation('_numericIndicators', indicators, true);
    }
    return indicators;
  }

  /**
   * Puts the unit before the base header's ids, and the number, side indicators and details after
   * them. A false entry marks a part that has nothing to say, so whoever uses the list has to drop
   * those.
   */
  override _getOwnLabelIds(): (string | false)[] {
    // Either one is enough: an empty number with the scale 'K' still names the main indicator.
    const hasNumber = !!(this.getNumber() || this.getScale());
    return [
      this._getUnitOfMeasurement().getId(),
      ...super._getOwnLabelIds(),
      hasNumber && this._getNumericIndicators()._getMainIndicator().getId(),
      ...this.getSideIndicators().map((side) => side.getVisible() && side.getId()),
      !!this.getDetails() && this._getDetails().getId(),
    ];
  }

  _updateDetails(): void {
    const details = this._getDetails();
    // A state that was never set counts as none, although the getter would return the default
    // 'None'. So an untouched header gets no state class, while 'None' set explicitly gives
    // kawFCardNumericHeaderDetailsStateNone.
    const current = this.isPropertyInitial('detailsState') ? undefined : this.getDetailsState();
    this._fill(details, this.getDetails(), this.getDetailsMaxLines());
    // Goes through every state and not just the current one, because the inner text outlives a
    // rendering and would otherwise keep the class of its former state.
    for (const state of Object.values(coreLibrary.ValueState)) {
      details.toggleStyleClass(`kawFCardNumericHeaderDetailsState${state}`, state === current);
    }
  }
}

export default NumericHeader;
