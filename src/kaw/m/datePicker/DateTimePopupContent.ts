/*
 * Lays out a calendar and clocks together, or one at a time under a switch where the screen is
 * small. No field records which part is showing: the renderer reads it from the selected item of
 * the switch. A new selection, another screen range or a call of `_switchVisibility` therefore
 * only has to invalidate the control. The part that is not wanted is still rendered, but hidden by
 * style.
 */
import { declareClass } from '../../ui/base/declareClass.ts';
import type { Arguments } from '../../ui/base/declared.ts';
import { Control } from '../../ui/core/Control.ts';
import type { RendererInterface } from '../../ui/core/rendering/RendererInterface.ts';
import Device from '../../ui/Device.ts';
import { SegmentedButton } from '../SegmentedButton.ts';
import { SegmentedButtonItem } from '../SegmentedButtonItem.ts';
import deviceKind from '../shared/deviceKind.ts';
import getText from '../shared/getText.ts';

/** The widest window, in pixels, of the standard range for phones. */
const SMALL_SCREEN = 599;

const DateTimePopupContentRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, content: DateTimePopupContent): void {
    const switcher = content._isSmall() ? content.getAggregation('_switcher') : null;
    // False also without a switch, so the calendar then stays visible. The clocks need the
    // additional test for a switch below, or they would be hidden on wide screens.
    const showsClocks = switcher?.getSelectedItem() === content.getId('time');
    const renderPart = (control: Control | null, isHidden: boolean) => {
      rm.openStart('div')
        .style('display', isHidden ? 'none' : null)
        .openEnd();
      rm.renderControl(control).close('div');
    };

    rm.openStart('div', content).class('kawMDateTimePopupCont');
    rm.class(switcher ? 'kawMDateTimePopupSwitched' : '').openEnd();
    // Without a switch this leaves an empty hidden element, so calendar and clocks keep their
    // positions among the children.
    renderPart(switcher, !switcher);
    renderPart(content.getCalendar(), showsClocks);
    renderPart(content.getClocks(), !!switcher && !showsClocks);
    rm.close('div');
  },
};

/** A calendar beside clocks. Small screens show one of them at a time, under a switch. */
export class DateTimePopupContent extends Control {
  static {
    declareClass(this, 'kaw.m.datePicker.DateTimePopupContent', {
      metadata: {
        library: 'kaw.m',
        properties: { forcePhoneView: { type: 'boolean', defaultValue: false } },
        aggregations: {
          calendar: { type: 'kaw.ui.unified.Calendar', multiple: false },
          clocks: { type: 'kaw.m.TimePickerClocks', multiple: false },
          _switcher: { type: 'kaw.m.SegmentedButton', multiple: false, visibility: 'hidden' },
        },
      },
      renderer: DateTimePopupContentRenderer,
    });
  }

  constructor(...args: Arguments<DateTimePopupContent>) {
    super(...args);
  }

  override init(): void {
    const items = ['date', 'time'].map(
      (key) =>
        new SegmentedButtonItem(this.getId(key), {
          key,
          text: getText(`DATETIMEPICKER_${key.toUpperCase()}`),
        }),
    );
    const selectionChange = () => this.invalidate();
    this.setAggregation(
      '_switcher',
      new SegmentedButton(this.getId('Switch'), {
        items,
        selectionChange,
        tooltip: getText('DATETIMEPICKER_TYPE'),
      }),
    );
    Device.media.attachHandler(this._onRangeChanged, this);
  }

  override exit(): void {
    // Has to name the same function and object as in `init`, or the handler would stay attached
    // and keep the control alive.
    Device.media.detachHandler(this._onRangeChanged, this);
  }

  override getFocusDomRef(): HTMLElement | null {
    return this.getCalendar()?.getFocusDomRef() ?? null;
  }

  _switchVisibility(key: 'date' | 'time'): void {
    this.getAggregation('_switcher')?.setSelectedItem(this.getId(key));
    this.invalidate();
  }

  _isSmall(): boolean {
    // Worked out at each rendering and not stored, so a desktop window that is made narrow gets
    // the switch once the range handler has invalidated the control.
    return (
      this.getForcePhoneView() || deviceKind.isPhone() || Device.media.matches(1, SMALL_SCREEN)
    );
  }

  _onRangeChanged(): void {
    this.invalidate();
  }
}
export default DateTimePopupContent;
