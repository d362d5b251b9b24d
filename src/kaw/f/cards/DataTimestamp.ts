/** The text of a header that says how old the data is, and the timer that keeps it true. */
import type { Text } from '../../m/Text.ts';
import readDate from '../../ui/core/date/readDate.ts';
import { Lib } from '../../ui/core/Lib.ts';
import type { BaseHeader } from './BaseHeader.ts';
import innerText from './util/innerText.ts';

const REFRESH_INTERVAL = 60_000;
/** Milliseconds for which data counts as from now. */
const FRESHNESS = 59_000;
const UPDATING_CLASS = 'kawFCardDataTimestampUpdating';

export class DataTimestamp {
  private readonly header: BaseHeader;
  private timer: ReturnType<typeof setInterval> | undefined;

  constructor(header: BaseHeader) {
    this.header = header;
  }

  getText(): Text {
    const text = innerText(this.header, 'dataTimestamp', 'kawFCardDataTimestamp');
    return text.setWrapping(false).setTextAlign('End');
  }

  update(): void {
    const timestamp = this.header.getDataTimestamp();
    const text = this.getText().setText(timestamp ? describeAge(timestamp) : '');
    if (timestamp) {
      text.removeStyleClass(UPDATING_CLASS);
    }
  }

  start(): void {
    this.update();
    this.timer ??= setInterval(() => this.update(), REFRESH_INTERVAL);
  }

  stop(): void {
    clearInterval(this.timer);
    this.timer = undefined;
  }

  /** Afterwards the notice stays until there is a new timestamp. */
  setUpdating(isUpdating: boolean): void {
    const text = this.getText().toggleStyleClass(UPDATING_CLASS, isUpdating);
    if (isUpdating) {
      text.setText('updating...');
      this.stop();
    }
  }
}

export default DataTimestamp;

/** What is no date has no age. */
function describeAge(timestamp: string): string {
  const date = readDate(timestamp);
  if (Number.isNaN(date.getTime())) {
    return '';
  }
  if (date.getTime() + FRESHNESS > Date.now()) {
    return Lib.getResourceBundleFor('kaw.f').getText('CARD_HEADER_DATETIMESTAMP_NOW');
  }
  const DateFormat = kaw.ui.requireSync('kaw/ui/core/format/DateFormat');
  return DateFormat.getDateTimeInstance({ relative: true }).format(date);
}
