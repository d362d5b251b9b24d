/*
 * Holds the state of a screen and prepares its header, navigation button, footer label and
 * scroller before each rendering, so that the renderer has only to write them. The internal header
 * and its button are created when first needed and then kept and updated. A floating footer is the
 * exception to this path: `setShowFooter` changes its classes directly in the DOM, with a timer
 * that hides it after the animation.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Control } from '../ui/core/Control.ts';
import { ScrollEnablement } from '../ui/core/delegate/ScrollEnablement.ts';
import { InvisibleText } from '../ui/core/InvisibleText.ts';
import { Bar } from './Bar.ts';
import { BarBase } from './BarBase.ts';
import { Button } from './Button.ts';
import PageRenderer from './PageRenderer.ts';
import animation from './shared/animation.ts';
import getText from './shared/getText.ts';
import { Title } from './Title.ts';

/** In milliseconds. */
const DOUBLE_TAP = 400;

/** One screen: a header, content that scrolls, and a footer. */
export class Page extends Control {
  static readonly FOOTER_ANIMATION_DURATION = 300;
  static readonly SHELLBAR_IN_HEADER_CLASS = 'kawFShellBarInPageHeader';

  static {
    declareClass(this, 'kaw.m.Page', {
      metadata: {
        library: 'kaw.m',
        properties: {
          title: { type: 'string', defaultValue: '' },
          titleLevel: { type: 'kaw.ui.core.TitleLevel', defaultValue: 'Auto' },
          titleAlignment: { type: 'kaw.m.TitleAlignment', defaultValue: 'Auto' },
          showHeader: { type: 'boolean', defaultValue: true },
          showNavButton: { type: 'boolean', defaultValue: false },
          navButtonTooltip: { type: 'string', defaultValue: '' },
          navButtonType: { type: 'kaw.m.ButtonType', defaultValue: 'Back' },
          enableScrolling: { type: 'boolean', defaultValue: true },
          showFooter: { type: 'boolean', defaultValue: true },
          /** The footer lies over the content, and comes and goes with an animation. */
          floatingFooter: { type: 'boolean', defaultValue: false },
        },
        defaultAggregation: 'content',
        aggregations: {
          content: { type: 'kaw.ui.core.Control', multiple: true, singularName: 'content' },
          customHeader: { type: 'kaw.ui.core.Control', multiple: false },
          footer: { type: 'kaw.ui.core.Control', multiple: false },
          _internalHeader: { type: 'kaw.m.Bar', multiple: false, visibility: 'hidden' },
        },
        events: {
          navButtonPress: {},
          /** Right after each "navButtonPress". */
          navButtonTap: {},
        },
      },
      renderer: PageRenderer,
    });
  }

  constructor(...args: Arguments<Page>) {
    super(...args);
  }

  declare _oScroller: ScrollEnablement | undefined;
  declare _headerTitle: Title | undefined;
  declare _navBtn: Button | undefined;
  declare _footerTimer: number | undefined;

  override exit(): void {
    // A pending timer would otherwise still run after the page is gone.
    window.clearTimeout(this._footerTimer);
    this._oScroller?.destroy();
  }

  override onBeforeRendering(): void {
    // This comes first because it may create the internal header, and with it `_headerTitle`,
    // whose text is set further down. Asked for later, a new header would be rendered without its
    // title the first time.
    const header = this._getAnyHeader();
    const footer = this.getFooter();
    // A footer that already has a label keeps it. The length test also stops the standard label
    // from being added again with each rendering.
    if (footer instanceof BarBase && footer.getAriaLabelledBy().length === 0) {
      const label = InvisibleText.getStaticId('kaw.m', 'ARIA_LABEL_TOOLBAR_FOOTER_ACTIONS');
      if (label) {
        footer.addAriaLabelledBy(label);
      }
    }
    this._updateScroller();
    this._headerTitle?.setText(this.getTitle()).setLevel(this.getTitleLevel());
    this._ensureNavButton();
    // A custom header that is a `Bar` gets the alignment too, not just the internal one.
    if (header instanceof Bar) {
      header.setTitleAlignment(this.getTitleAlignment());
    }
  }

  setShowFooter(show: boolean | null | undefined): this {
    const isFloating = this.getFloatingFooter();
    // The last argument suppresses the rendering for a floating footer, as that would cut off the
    // animation. The class changes below take its place.
    this.setProperty('showFooter', show, isFloating);
    const isShown = this.getShowFooter();
    const root = this.getDomRef();
    root?.classList.toggle('kawMPageWithFooter', isShown && !!this.getFooter());

    // `:scope >` limits the search to direct children, so the footer of a page nested in the
    // content is not taken for this one. Before the first rendering nothing is found, and the
    // renderer will write the state instead.
    const classes = isFloating && root?.querySelector(':scope > .kawMPageFooter')?.classList;
    if (classes) {
      // Suppose the footer is hidden and then shown again after 100 ms: without this, the first
      // timer would still fire at 300 ms and hide a footer that should be visible.
      window.clearTimeout(this._footerTimer);
      classes.toggle('kawMPageFooterControlShow', isShown);
      classes.toggle('kawMPageFooterControlHide', !isShown);
      // Without animation the footer is hidden at once. With it, the class has to wait for the
      // timer below, or the movement could not be seen. Showing removes the class immediately in
      // both cases.
      classes.toggle('kawUiHidden', !isShown && !animation.isOn());
      if (!isShown && animation.isOn()) {
        this._footerTimer = window.setTimeout(
          () => classes.add('kawUiHidden'),
          Page.FOOTER_ANIMATION_DURATION,
        );
      }
    }
    return this;
  }

  setCustomHeader(header: Control | null | undefined): this {
    this.setAggregation('customHeader', header);
    this.toggleStyleClass(Page.SHELLBAR_IN_HEADER_CLASS, !!header?.isA('kaw.f.ShellBar'));
    if (header) {
      // Fired only for a header that is set; taking the header away sends no such event.
      this.fireEvent('_adaptableContentChange', { parent: this, adaptableContent: header });
    }
    return this;
  }

  /** Pixels from the top of the content. */
  scrollTo(top: number): this {
    this.getScrollDelegate()?.scrollTo(0, top);
    return this;
  }

  getScrollDelegate(): ScrollEnablement | undefined {
    // Brings the scroller in line with `enableScrolling` first, so a caller gets a current answer
    // even before the page is rendered. The result is undefined while scrolling is off.
    this._updateScroller();
    return this._oScroller;
  }

  _getAnyHeader(): Control | undefined {
    return this.getShowHeader() ? (this.getCustomHeader() ?? this._getInternalHeader()) : undefined;
  }

  _getInternalHeader(): Bar {
    let header = this.getAggregation('_internalHeader');
    if (!header) {
      this._headerTitle = new Title(this.getId('title'));
      header = new Bar(this.getId('intHeader'), { contentMiddle: this._headerTitle });
      // The last argument suppresses invalidation: this runs during `onBeforeRendering`, and
      // creating the header must not ask for yet another rendering.
      this.setAggregation('_internalHeader', header, true);
    }
    return header;
  }

  _ensureNavButton(): void {
    if (this.getShowNavButton() && !this._navBtn) {
      // Lives in the closure of the press handler. As the button is created once per page, there
      // is one such flag per page.
      let isLeaving = false;
      this._navBtn = new Button(this.getId('navButton')).attachPress(() => {
        if (isLeaving) {
          return;
        }
        // a browser needs a moment to go back, and a double tap would take it back twice
        isLeaving = true;
        // With 400 ms, a second press 250 ms after the first is ignored, while one after 450 ms
        // fires the events again. The flag is set before the events, so a slow handler cannot let
        // a second press through.
        window.setTimeout(() => (isLeaving = false), DOUBLE_TAP);
        this.fireNavButtonPress();
        this.fireNavButtonTap();
      });
      // The button goes into the internal header even if a custom header is shown at the moment;
      // it then waits there unseen.
      this._getInternalHeader().addContentLeft(this._navBtn);
    }
    // Turning `showNavButton` off hides the button instead of destroying it, so it can come back
    // with its handler.
    this._navBtn?.setVisible(this.getShowNavButton()).setType(this.getNavButtonType());
    this._navBtn?.setTooltip(this.getNavButtonTooltip() || getText('PAGE_NAVBUTTON_TEXT'));
  }

  _updateScroller(): void {
    // A destroyed page must not get a new scroller from a late call of `getScrollDelegate`, since
    // `exit` has already run and would not clean it up.
    if (this.getEnableScrolling() && !this.isDestroyed()) {
      const settings = { scrollContainerId: this.getId('cont'), vertical: true };
      // An existing scroller is kept, so repeated calls before renderings do not replace it.
      this._oScroller ??= new ScrollEnablement(this, null, settings);
    } else {
      this._oScroller?.destroy();
      this._oScroller = undefined;
    }
  }
}

export default Page;
