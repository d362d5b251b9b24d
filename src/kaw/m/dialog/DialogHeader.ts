/** The header of a dialog, and the titles by which screen readers name it. */
import type { Control } from '../../ui/core/Control.ts';
import type { Icon } from '../../ui/core/Icon.ts';
import { Bar } from '../Bar.ts';
import { BarBase } from '../BarBase.ts';
import type { Dialog } from '../Dialog.ts';
import type { Image } from '../Image.ts';
import ImageHelper from '../ImageHelper.ts';
import { Title } from '../Title.ts';

/**
 * Supplies the header bar and the ids that label the dialog. The own bar is built on the first
 * `get()` that needs it, which `getLabelIds()` and `getTitleId()` may also trigger, and is then
 * kept. `update()` copies title, icon and alignment into it; a custom header keeps its own title
 * and icon.
 */
export class DialogHeader {
  private readonly dialog: Dialog;
  private own: { bar: Bar; title: Title } | undefined;
  private icon: Icon | Image | undefined;

  constructor(dialog: Dialog) {
    this.dialog = dialog;
  }

  /** The custom header, else the dialog's own if it shows one. */
  get(): Control | undefined {
    const { dialog } = this;
    return dialog.getCustomHeader() ?? (dialog.getShowHeader() ? this.getOwn().bar : undefined);
  }

  /** Brings the header in line with the dialog's settings. */
  update(): void {
    const header = this.get();
    if (header && header === this.own?.bar) {
      this.own.title.setText(this.dialog.getTitle());
      this.updateIcon(this.own.bar);
    }
    if (header instanceof Bar) {
      header.setTitleAlignment(this.dialog.getTitleAlignment());
    }
    // Without a title in it, the bar itself has to act as the heading.
    if (header instanceof BarBase && titlesOf(header).length === 0) {
      header._setRootAccessibilityRole('heading')._setRootAriaLevel('2');
    }
  }

  /** A header without titles names the dialog as a whole. */
  getLabelIds(): string[] {
    const header = this.get();
    const titles = titlesOf(header);
    // A header without titles above a subheader with one gives two ids: the header's, then that
    // title's. Without a header only the subheader's titles remain.
    const names = header && titles.length === 0 ? [header] : titles;
    return [...names, ...titlesOf(this.dialog.getSubHeader())].map((control) => control.getId());
  }

  /**
   * Unlike `getLabelIds()`, this does not fall back to the header: without titles it is undefined.
   */
  getTitleId(): string | undefined {
    return titlesOf(this.get())[0]?.getId();
  }

  private getOwn(): { bar: Bar; title: Title } {
    if (!this.own) {
      const title = new Title(this.dialog.getId('title'), { level: 'H1' });
      title.addStyleClass('kawMDialogTitle');
      this.own = { title, bar: new Bar(this.dialog.getId('header'), { contentMiddle: title }) };
      this.dialog.setAggregation('_header', this.own.bar, true);
    }
    return this.own;
  }

  private updateIcon(bar: Bar): void {
    const src = this.dialog.getIcon();
    if (!src) {
      this.icon?.destroy();
      this.icon = undefined;
    } else if (src !== this.icon?.getSrc()) {
      const settings = { src, useIconTooltip: false };
      const id = this.dialog.getId('icon');
      // Reached only when the source has changed. The former icon is handed over too, and the
      // control that comes back goes to index 0, before the title.
      this.icon = ImageHelper.getImageControl(id, this.icon, bar, settings, ['kawMDialogIcon']);
      bar.insertContentMiddle(this.icon, 0);
    }
  }
}

function titlesOf(bar: Control | null | undefined): Title[] {
  return bar?.findElements(true).filter((element) => element instanceof Title) ?? [];
}

export default DialogHeader;
