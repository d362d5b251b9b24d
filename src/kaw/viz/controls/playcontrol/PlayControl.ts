/*
 * Steps a chart through slices, one dataset for each member of a dimension, and keeps button,
 * slider, label and scales in line with the slice that shows. The button only starts or pauses the
 * timer; the timer calls back to set the play state and to move on. Moves by button, slider and
 * timer all go through _showSlice, which hands the dataset to the chart, and the chart's event,
 * passed on as UPDATE_CHART_COMPLETE, lets the timer go on. The dimension belongs to the model:
 * the setter writes it there, and _followModel takes it over and drops slices that no longer fit.
 */
import ObjectPath from '../../../base/util/ObjectPath.ts';
import Button from '../../../ui/commons/Button.ts';
import Slider from '../../../ui/commons/Slider.ts';
import Analyzer from '../../classic/base/utils/log/Analyzer.ts';
import ChartConst from '../common/constants/ChartConst.ts';
import CSSConst from '../common/constants/CSSConst.ts';
import type Event from '../common/events/Event.ts';
import AnalysisObject, { type AnalysisObjectJSON } from '../common/feeds/AnalysisObject.ts';
import AnalyticalType from '../common/feeds/AnalyticalType.ts';
import type FeedItem from '../common/feeds/FeedItem.ts';
import FeedItemType from '../common/feeds/FeedItemType.ts';
import chartManifest from '../common/utils/chartManifest.ts';
import className from '../common/utils/className.ts';
import createPart from '../common/utils/createPart.ts';
import genUID from '../common/utils/genUID.ts';
import Utils from '../common/utils/Utils.ts';
import VizControlBase from '../common/VizControlBase.ts';
import type { ChangeFlags, SliceDimension } from '../runtime/types.ts';
import PlayControlEvent from './PlayControlEvent.ts';
import PlayTimer from './PlayTimer.ts';
import slicedData, { type SavedSlices, type Slice, type SlicedData } from './slicedData.ts';
import stackRange from './stackRange.ts';

type State = 'stopped' | 'playing' | 'paused';

const { PLAYCTRL_PREFIX: PLAY } = CSSConst;
const STEP = 1;
/** The types whose values lie on one another. */
const STACKING = /stacked|area|mekko/;
const LISTENER = 'initialized.playcontrol';
const ICONS = { play: 'kaw-icon://media-play', pause: 'kaw-icon://media-pause' };

/** Plays a chart through the members of a dimension, like the frames of a film. */
export class PlayControl extends VizControlBase {
  static {
    className(this, 'kaw.viz.controls.playcontrol.PlayControl');
  }

  private readonly _body = createPart(`${PLAY}body`).appendTo(this._dom$);
  private readonly _playBtnDiv = createPart(`${PLAY}playbtn`).appendTo(this._body);
  private readonly _sliderDiv = createPart(`${PLAY}slider`).appendTo(this._body);
  private readonly _labelDiv = createPart(`${PLAY}label`).text('text').appendTo(this._body);
  /** What the slider is called: the dimension, and its present member. */
  private readonly _name$ = createPart('', 'span').attr({ id: genUID(), hidden: '' });
  private readonly _timer = new PlayTimer(this);
  /**
   * Button and slider are set in the callback that the constructor gives to the profiler, which
   * the compiler cannot follow, hence the `!`.
   */
  private _playBtn!: Button;
  private _slider!: Slider;

  private _slicedData = slicedData.none();
  /**
   * An index into the slices. It is 0 when there are none, so a lookup with it can give undefined.
   */
  private _currentVal = 0;
  private _state: State = 'stopped';
  private _sliceDimension: SliceDimension = null;
  private _chartFeedings: FeedItem[] = [];
  /** The fields that the slices have data of. */
  private _slicedFields = '';
  /** Where the slices have set how far a scale reaches. The chart keeps that when its type changes. */
  private readonly _scaleEnds = new Set<string>();

  constructor(container: HTMLElement | JQuery<HTMLElement>) {
    super(container);
    Analyzer.profile('VizControls:create_playcontrol', () => {
      this._playBtn = new Button({ icon: ICONS.play, press: () => this._btnPress() });
      this._playBtn.addStyleClass(`${PLAY}playbtn`);
      this._slider = new Slider({
        editable: false,
        min: 0,
        max: 1,
        smallStepWidth: 1,
        ariaLabelledBy: [this._name$.appendTo(this._body)[0].id],
        liveChange: () => this._sliderValueChange(),
      });
      this._playBtn.placeAt(this._playBtnDiv[0]);
      this._slider.placeAt(this._sliderDiv[0]);
      this._resetControls();
    });
  }

  /** The dimension whose members the slices are of. */
  sliceDimension(): SliceDimension;
  sliceDimension(object: SliceDimension): void;
  /**
   * Told apart by the number of arguments, because null is a value too: sliceDimension(null)
   * clears the dimension, and sliceDimension() reads it.
   */
  sliceDimension(...given: [] | [SliceDimension]) {
    if (given.length === 0) {
      return this._sliceDimension;
    }
    this._vizModel().playerField(given[0]);
    // If the model announces the change as well, the second call finds the same dimension and does
    // nothing.
    this._followModel();
    return undefined;
  }

  validateSize(width: number): void {
    this._body.width(width);
    const button = this._playBtnDiv.outerWidth() ?? 0;
    // The slider gets what the button leaves: 300 wide with a button of 40 gives 260px. A control
    // narrower than its button gives 0px, not a negative width.
    this._slider.setWidth(`${Math.max(0, width - button)}px`);
    // The label is placed by the position of the grip, which depends on the new width, so this
    // waits. The control may have lost its element by then.
    Utils.defer(() => this._dom && this._alignLabelWithSliderThumb());
  }

  save({ emptyDataset }: { emptyDataset?: boolean } = {}): object {
    return {
      sliceDimension: AnalysisObject.toJSON(this._sliceDimension),
      slicedData: slicedData.toJSON(emptyDataset ? slicedData.none() : this._slicedData),
      value: this._currentVal,
    };
  }

  load(settings: {
    sliceDimension?: AnalysisObjectJSON | null;
    slicedData?: SavedSlices | null;
    value?: number;
  }): void {
    // Clears a waiting step first, so that none runs while the slices are being replaced.
    this._timer.pause();
    // a host may answer a change of the feeds before this hears of it
    this._chartFeedings = this._vizModel().feedingItems();
    // This has to come before the slices are set: a changed dimension makes _followModel drop the
    // slices, and the loaded ones would go with them.
    this.sliceDimension(AnalysisObject.fromJSON(settings.sliceDimension) ?? null);
    this._slicedData = slicedData.fromJSON(settings.slicedData);
    this._slicedFields = fieldsOf(this._chartFeedings);
    const last = this._slicedData.slices.length - 1;
    // Brings any saved value into the range of the slices. With 5 slices, 7.9 becomes 7 and then
    // 4; what is not a number becomes 0. Without slices last is -1, and the outer max still gives
    // 0.
    this._currentVal = Math.max(0, Math.min(Math.trunc(Number(settings.value)) || 0, last));
    this._state = 'stopped';
    this._resetControls();
    this._resetChartFrameDataScale();
    this._resetChartFixScale();
  }

  /**
   * New slices of the same dimension. The member that shows stays, if there still is one, and a film that
   * runs goes on. Answers the slice to show.
   */
  refresh(data: SlicedData): Slice | undefined {
    // The member is looked up before the slices are replaced, since the index alone may point to
    // another one afterwards. If B showed at index 1 of A, B, C and the new slices are B, C, the
    // index becomes 0. A member that is gone gives -1, and so the first slice.
    const member = this._slicedData.slices[this._currentVal]?.dimensionMember;
    const index = data.slices.findIndex(({ dimensionMember }) => dimensionMember === member);

    this._chartFeedings = this._vizModel().feedingItems();
    this._slicedData = data;
    this._slicedFields = fieldsOf(this._chartFeedings);
    this._currentVal = Math.max(0, index);
    if (data.slices.length === 0) {
      this._timer.stop();
    }
    this._resetControls();
    this._resetChartFrameDataScale();
    // Undefined when there are no slices. The dataset is not set here; that is left to the caller.
    return data.slices[this._currentVal];
  }

  override destroy(): void {
    // The timer goes first, because it still has to remove its listener from this control.
    this._timer.destroy();
    this._vizProxy().off(LISTENER);
    super.destroy();
    this._playBtn.destroy();
    this._slider.destroy();
  }

  /** The dimension may have been chosen before the control was there. */
  override _onConnect(uid: string): void {
    super._onConnect(uid);
    this._vizProxy().on(LISTENER, () =>
      this._dispatchEvent(new PlayControlEvent(PlayControlEvent.UPDATE_CHART_COMPLETE, this)),
    );
    this._chartFeedings = this._vizModel().feedingItems();
    this._followModel();
  }

  override _onVizModelChanged({ data }: Event<ChangeFlags>): void {
    if (data.feedingItemsChanged || data.vizTypeChanged) {
      this._chartFeedings = this._vizModel().feedingItems();
      // The slices fit as long as each feed has the same fields, so a new chart type or another
      // order keeps them. The scales are set again all the same, as their property paths depend on
      // the type.
      if (fieldsOf(this._chartFeedings) === this._slicedFields) {
        this._resetChartFrameDataScale();
      } else if (this._slicedData.slices.length > 0) {
        this._dropSlices();
      }
    }
    if (data.sliceDimensionChanged) {
      this._followModel();
    }
  }

  // playing

  _start(): void {
    this._setState('playing');
  }

  /**
   * Like _start and _stop, this is for the timer to call. It changes only the state and what
   * shows; called alone, it would leave the timer running.
   */
  _pause(): void {
    this._setState('paused');
  }

  _stop(): void {
    this._setState('stopped');
  }

  /** After the last slice it stops, and begins with the first the next time. */
  _progressing(): void {
    // With 3 slices, index 2 leads to 3, which is past the end: the film stops and the index stays
    // at 2, so the last slice remains in view.
    const next = this._currentVal + STEP;
    if (next < this._slicedData.slices.length) {
      this._showSlice(next);
    } else {
      this._timer.stop();
    }
  }

  private _btnPress(): void {
    if (this._state === 'playing') {
      this._timer.pause();
      return;
    }
    const isAtEnd = this._currentVal >= this._slicedData.slices.length - 1;
    // Shown before the timer starts, so that the interval counts from this slice. At the last
    // slice, or with just one, the film begins again at 0.
    this._showSlice(isAtEnd ? 0 : this._currentVal);
    this._timer.start();
  }

  private _sliderValueChange(): void {
    // The slider may rest between two slices. With slice 2 showing, 2.4 rounds to 2 and sets no
    // dataset again, while 2.6 shows slice 3.
    const index = Math.round(this._slider.getValue());
    if (index !== this._currentVal) {
      this._showSlice(index);
    }
  }

  /**
   * The index must be that of an existing slice. It is stored first, because the controls are
   * updated from it.
   */
  private _showSlice(index: number): void {
    this._currentVal = index;
    this._updateControls();
    this._vizProxy().setDataset(this._slicedData.slices[index].data);
  }

  private _followModel(): void {
    const dimension = this._vizModel().playerField();
    // No dimension before and none now counts as the same, so nothing is dropped and no event is
    // sent.
    const isSame = dimension ? dimension.equal(this._sliceDimension) : !this._sliceDimension;
    if (isSame) {
      return;
    }
    // Stored before the slices are dropped, because the reset of the controls writes its name. The
    // event comes last, so listeners find the new dimension and no old slices.
    this._sliceDimension = dimension;
    this._dropSlices();
    this._dispatchEvent(new PlayControlEvent(PlayControlEvent.SLICE_DIMENSION_CHANGED, this));
  }

  /** Those of another dimension, or of other fields, say nothing about the chart. */
  private _dropSlices(): void {
    this._timer.stop();
    // Without slices nothing else would take back the fixed ends, and the chart would keep the
    // ranges of the old data.
    this._releaseScales();
    this._slicedData = slicedData.none();
    this._currentVal = 0;
    this._resetControls();
  }

  private _setState(state: State): void {
    this._state = state;
    this._updateControls();
  }

  // what shows

  private _resetControls(): void {
    const count = this._slicedData.slices.length;
    this._playBtn.setEnabled(count > 0);
    this._slider.setEditable(count > 0);
    this._slider.setEnabled(count > 0);
    this._slider.setMin(0);
    // The slider counts indices: 5 slices give 0 to 4. With no slices it goes from 0 to 1, as at
    // the start, and is disabled.
    this._slider.setMax(count > 0 ? count - 1 : 1);
    this._updateControls();
    // Hidden by visibility, so the label keeps its place in the layout.
    this._labelDiv.css('visibility', count > 0 ? '' : 'hidden');
  }

  private _updateControls(): void {
    const slice = this._slicedData.slices[this._currentVal];
    this._playBtn.setIcon(this._state === 'playing' ? ICONS.pause : ICONS.play);
    this._slider.setValue(this._currentVal);
    // Joined as "Year: 2015" if both are there. If one is missing, the other stands alone without
    // the colon.
    const names = [this._sliceDimension?.name(), slice?.dimensionMember];
    this._name$.text(names.filter(Boolean).join(': '));
    if (slice) {
      this._labelDiv.text(slice.dimensionMember);
      this._alignLabelWithSliderThumb();
    }
  }

  /** The label follows the grip, and ends where the slider does. */
  private _alignLabelWithSliderThumb(): void {
    // The width set the last time is lifted first, or the label would be measured with that
    // instead of the width of its new text.
    const label$ = this._labelDiv.width('auto');
    const { left = 0 } = this._sliderDiv.offset() ?? {};
    const end = left + (this._sliderDiv.width() ?? 0);
    const width = Math.min(end - left, label$.width() ?? 0);
    const grip = this._sliderDiv.find('.kawUiSliGrip').offset()?.left ?? 0;
    // With a slider from 100 to 400 and a label 60 wide, a grip at 200 puts the label at 200. A
    // grip at 370 would take it to 430, so it is placed at 340 and ends with the slider.
    label$.width(width + 1).offset({ left: width + grip < end ? grip : end - width });
  }

  // the scales stay the same from slice to slice

  _resetChartFrameDataScale(): void {
    const { slices } = this._slicedData;
    const type = this._vizModel().type() ?? '';

    // Without slices the scales are left alone; giving them back is up to _releaseScales.
    if (slices.length > 0) {
      this._setScales((feed) =>
        STACKING.test(type)
          ? stackRange(slices, type, this._chartFeedings, feed)
          : slicedData.rangeOf(this._slicedData, feed),
      );
    }
  }

  private _setScales(rangeOf: (measures: FeedItem) => [least: number, most: number]): void {
    // The manifest tells which properties hold the ends of the scale of each feed. Feeds without
    // such paths, and those that are not of measures, are passed over.
    const { dataScale } = chartManifest(this._vizModel().type()) ?? {};
    const properties = {};

    for (const feed of this._chartFeedings) {
      const paths = feed.type() === FeedItemType.MEASURE ? dataScale?.[feed.id()] : undefined;
      if (paths) {
        const [least, most] = rangeOf(feed);
        for (const path of paths.minValue) {
          ObjectPath.set(path, least, properties);
          // Remembered for _releaseScales. Paths of an earlier chart type stay in the set, so they
          // are released too.
          this._scaleEnds.add(path);
        }
        for (const path of paths.maxValue) {
          ObjectPath.set(path, most, properties);
          this._scaleEnds.add(path);
        }
      }
    }
    if (dataScale) {
      this._vizProxy().updateProperties({ properties });
    }
  }

  /** Where both ends are 0, the data says how far a scale reaches. */
  private _releaseScales(): void {
    if (this._scaleEnds.size > 0) {
      const properties = {};
      for (const path of this._scaleEnds) {
        ObjectPath.set(path, 0, properties);
      }
      this._scaleEnds.clear();
      this._vizProxy().updateProperties({ properties });
    }
  }

  _resetChartFixScale(): void {
    // Here the scale is fixed as long as there is a dimension to play through, even if no slices
    // have come yet.
    if (this._vizModel().type() === ChartConst.TYPE_GEO_BUBBLE) {
      const geoContainer = { isFixedScale: !!this._sliceDimension, scale: null, center: [] };
      this._vizProxy().updateProperties({ properties: { geoContainer } });
    }
  }
}
export default PlayControl;

/**
 * Which fields each feed has, since the tables of the slices are laid out for that. Also tells the levels of
 * hierarchies apart.
 */
function fieldsOf(feeds: readonly FeedItem[]): string {
  // Each field is paired with its feed, so moving it to another feed changes the result. The
  // sorting below makes the order within a feed irrelevant: A, B and B, A give the same string.
  const fed = feeds.flatMap((feed) => (feed.values() ?? []).map((value) => ({ feed, value })));
  return fed
    .filter(({ value }) => value.type() !== AnalyticalType.MND)
    .map(({ feed, value }) =>
      JSON.stringify([feed.id(), value.id(), value.selectedHierarchyLevelID()]),
    )
    .sort()
    .join();
}
