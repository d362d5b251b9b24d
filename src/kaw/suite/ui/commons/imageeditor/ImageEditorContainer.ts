/*
 * Joins an image editor with toolbars, a settings panel and a history list, which share one JSON
 * model. Events of the editor come in through handlers that write this model or pass the news on
 * to a tool. Button presses and setMode go the other way: _switchTool calls the method that shows
 * the panel, starts the tool and records the mode. The width of the container picks one of two
 * layouts, and a picture that can't be fitted yet is marked to be fitted after a later rendering.
 * init has to come first, as the setters and handlers use what it creates.
 */
import '../library.ts';
import { List } from '../../../../m/List.ts';
import type { ListItemBase } from '../../../../m/ListItemBase.ts';
import library from '../../../../m/library.ts';
import type { Popover } from '../../../../m/Popover.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import type { ManagedObject } from '../../../../ui/base/ManagedObject.ts';
import { Control } from '../../../../ui/core/Control.ts';
import ResizeHandler from '../../../../ui/core/ResizeHandler.ts';
import Theming from '../../../../ui/core/Theming.ts';
import Device from '../../../../ui/Device.ts';
import { JSONModel } from '../../../../ui/model/json/JSONModel.ts';
import type { ImageEditorContainerTool } from '../library.ts';
import { CropTool } from './container/CropTool.ts';
import { FilterTool } from './container/FilterTool.ts';
import historyPopover from './container/historyPopover.ts';
import { OptionsPanel } from './container/OptionsPanel.ts';
import sizeLists from './container/sizeLists.ts';
import { Toolbars } from './container/Toolbars.ts';
import { TransformTool } from './container/TransformTool.ts';
import viewData, { type CropType, type TransformType } from './container/viewData.ts';
import containerMetadata from './containerMetadata.ts';
import type { ImageEditor } from './ImageEditor.ts';
import ImageEditorContainerRenderer from './ImageEditorContainerRenderer.ts';

/**
 * Length of the longer side in pixels. The other side keeps the proportions, so 1200 by 800
 * becomes 300 by 200, and smaller pictures are enlarged.
 */
const THUMBNAIL_SIZE = 300;

/** What shows a hint when a number is out of its limits. */
const CHECKED = [
  ...['/crop/width', '/crop/height', '/transform/width', '/transform/height'],
  ...['/transform/rotate', '/filter/filter'],
];

/**
 * An image editor with its tools: toolbars, a panel of settings, and the list of changes. It keeps no
 * picture itself. Its controls are bound to a model of its own, which the editor and the tools write.
 */
export class ImageEditorContainer extends Control {
  static {
    declareClass(this, 'kaw.suite.ui.commons.imageeditor.ImageEditorContainer', {
      metadata: containerMetadata,
      renderer: ImageEditorContainerRenderer,
    });
  }

  /**
   * These fields are only declared because init runs inside super(): a real class field would be
   * set to undefined afterwards and wipe out what init stored.
   */
  declare _model: JSONModel;
  declare _toolbars: Toolbars;
  declare _panel: OptionsPanel;
  /**
   * The keys are the values of the mode property, so this._tools[this.getMode()] is the active
   * tool.
   */
  declare _tools: { Transform: TransformTool; Crop: CropTool; Filter: FilterTool };
  declare _historyPopover: Popover | undefined;
  /**
   * Keeps its content between renderings, so that _showThumbnail can copy it into each new one as
   * a data URL.
   */
  declare _thumbnail: HTMLCanvasElement;
  /** The layout that is rendered. */
  declare _isSmall: boolean;
  /** The picture has another room from the next rendering on. */
  declare _needsFit: boolean;
  declare _resizeId: string | undefined;
  /**
   * Kept because detaching needs the very function that was attached. Being set, it also stops a
   * second attachment.
   */
  declare _fit: (() => void) | undefined;

  constructor(...args: Arguments<ImageEditorContainer>) {
    super(...args);
  }

  override init(): void {
    this._model = new JSONModel(viewData.create());
    this._toolbars = new Toolbars(this);
    this._panel = new OptionsPanel(this);
    // The panel can be drawn again without the container, and a pending fit has to be noticed then
    // too.
    this._panel.box.addEventDelegate({ onAfterRendering: () => this._fitIfNeeded() });
    this._tools = {
      Transform: new TransformTool(this),
      Crop: new CropTool(this),
      Filter: new FilterTool(this),
    };
    this._thumbnail = document.createElement('canvas');
    // There is no element to measure yet, so the device decides. _followLayout corrects this after
    // the first rendering.
    this._isSmall = Device.system.phone;
    this._needsFit = false;
  }

  /**
   * Handlers registered elsewhere go before the model is destroyed, so that no later event writes
   * to it.
   */
  override exit(): void {
    ResizeHandler.deregister(this._resizeId);
    if (this._fit) {
      Theming.detachApplied(this._fit);
    }
    this._follow(this.getImageEditor(), 'detachEvent');
    this._toolbars.destroy();
    this._panel.destroy();
    this._model.destroy();
  }

  /**
   * The watched element may be replaced by the rendering, so its registration ends here and
   * onAfterRendering makes a new one.
   */
  override onBeforeRendering(): void {
    ResizeHandler.deregister(this._resizeId);
    this._updateToolbarsContent();
    this._refreshGridListsItems();
  }

  override onAfterRendering(): void {
    this._resizeId = ResizeHandler.register(this, () => this._onResize());
    // The renderer writes the image element without its source, which therefore has to be set
    // again.
    this._showThumbnail();
    // Has to run before _followLayout, which may set _needsFit again. The other way round, the
    // mark would be used up in the outgoing layout.
    this._fitIfNeeded();
    // another layout is drawn next, and only there can the picture be fitted
    this._followLayout();
    // Attached at the first rendering that has an editor and kept until exit. It needs no renewal
    // for another editor, since _zoom asks for the current one.
    if (!this._fit && this.getImageEditor()) {
      this._fit = () => this._zoomToFit();
      Theming.attachApplied(this._fit);
    }
  }

  /** The toolbars of the other layout change too, which nobody sees. */
  override invalidate(origin?: ManagedObject): void {
    // An invalidation can come while the base constructor runs, before init has created the
    // toolbars, hence the question mark.
    if (!origin || !this._toolbars?.includes(origin)) {
      super.invalidate(origin);
    }
  }

  /** A container that can't be seen yet fits its picture when it can. */
  _fitIfNeeded(): void {
    // Without an element, or with a width of 0 because it is hidden, the mark stays set for a
    // later call.
    if (this._needsFit && this.getDomRef()?.offsetWidth) {
      this._needsFit = false;
      this._zoomToFit();
    }
  }

  _onResize(): void {
    // A change of layout only asks for a new rendering. The fit below serves what is on the screen
    // now, and _needsFit brings another one afterwards.
    this._followLayout();
    this._zoomToFit();
  }

  /** Narrow containers have another layout. */
  _followLayout(): void {
    if (this._isSmallSize() !== this._isSmall) {
      this._isSmall = !this._isSmall;
      this._needsFit = true;
      this.invalidate();
    }
  }

  _isSmallSize(): boolean {
    const width = this.getDomRef()?.offsetWidth;
    // A missing width or one of 0 says nothing, so the present layout stays. A container exactly
    // as wide as the tablet limit counts as large.
    return width ? width < library.ScreenSizes.tablet : this._isSmall;
  }

  getToolbarIds() {
    return Toolbars.idsOf(this, 'header');
  }

  getMobileZoomToolbarIds() {
    return Toolbars.idsOf(this, 'mobileZoom');
  }

  getMobileFooterToolbarIds() {
    return Toolbars.idsOf(this, 'mobileFooter');
  }

  // the editor

  /** Is there whenever the tools can be used. */
  get _editor(): ImageEditor {
    // The exclamation mark checks nothing at run time. Code that may run without an editor has to
    // use getImageEditor or ask with a question mark.
    return this.getImageEditor()!;
  }

  setImageEditor(editor: ImageEditor | null): this {
    // Has to come before the aggregation changes, while getImageEditor still returns the old
    // editor.
    this._follow(this.getImageEditor(), 'detachEvent');
    this.setAggregation('imageEditor', editor);
    this._follow(editor, 'attachEvent');

    // The editor may have loaded its picture before anyone listened, so the handlers are called
    // directly to catch up.
    if (editor?.getLoaded()) {
      this._onImageLoaded();
    } else {
      this._disableTools();
    }
    if (editor?.getCustomShapeLoaded()) {
      this._onCustomShapeLoaded();
    }
    return this;
  }

  /**
   * Attaching and detaching share this list, so both name the same functions and listener, as
   * detaching requires. Without an editor nothing happens.
   */
  _follow(editor: ImageEditor | null, change: 'attachEvent' | 'detachEvent'): void {
    editor?.[change]('loaded', this._onImageLoaded, this);
    editor?.[change]('customShapeLoaded', this._onCustomShapeLoaded, this);
    editor?.[change]('error', this._onImageError, this);
    editor?.[change]('cropAreaChanged', this._onCropAreaChange, this);
    editor?.[change]('historyChanged', this._onHistoryChange, this);
    editor?.[change]('sizeChanged', this._onSizeChange, this);
    editor?.[change]('zoomChanged', this._onZoomChange, this);
  }

  _onImageLoaded(): void {
    this._resetValueStates();
    const hasSource = !!this._editor.getSrc();
    // Set before the thumbnail is updated below, because _showThumbnail does nothing while this is
    // false.
    this._model.setProperty('/enabled', hasSource);
    if (!hasSource) {
      this._panel.show();
      return;
    }
    // Unlike setMode, this starts the tool even if the mode stays the same, since a new picture
    // needs it set up afresh.
    this._switchTool(this.getMode());
    this._refreshImageSize();
    this._model.setProperty('/history', []);
    this._model.setProperty('/historyIndex', 0);
    this._zoomToFit();
    // the panel is yet to take its room
    this._needsFit = true;
    this._updateOrigThumbnail();
    this._resetCurrentPanel();
  }

  _onImageError(): void {
    this._disableTools();
  }

  /** There is nothing to edit. */
  _disableTools(): void {
    this._model.setProperty('/enabled', false);
    this._panel.show();
  }

  _onCustomShapeLoaded(): void {
    this._tools.Crop.onShapeLoaded();
  }

  _onCropAreaChange(): void {
    this._tools.Crop.showSize();
  }

  _onSizeChange(): void {
    const editor = this._editor;
    // Shows the size of the preview, whereas _refreshImageSize shows that of the picture itself.
    this._tools.Transform.showSize(editor.getPreviewWidth(), editor.getPreviewHeight());
  }

  _onZoomChange(): void {
    this._model.setProperty('/zoom', this._editor.getZoomLevel());
    this._tools.Crop.showSize();
  }

  /**
   * Does nothing until a picture is loaded, so handlers of resizing and theming can call it at any
   * time. The model is updated directly, without waiting for an event.
   */
  _zoom(change: 'zoomIn' | 'zoomOut' | '_zoomToFit'): void {
    if (this.getImageEditor()?.getLoaded()) {
      this._editor[change]();
      this._onZoomChange();
    }
  }

  _zoomToFit(): void {
    this._zoom('_zoomToFit');
  }

  /** The last entry stands for the picture without any edit. */
  _onHistoryChange(): void {
    const { _aHistory: entries, _iHistoryIndex: index } = this._editor;
    // A new array is built, so the editor's own history doesn't get the extra entry.
    this._model.setProperty('/history', [...entries, { noChange: 'NoChange' }]);
    this._model.setProperty('/historyIndex', index);
    this._refreshImageSize();
    this._tools.Crop.showSize();
    this._updateOrigThumbnail();
  }

  /**
   * A higher index means an older state. After two edits the list has three entries: 0 shows both
   * edits, undoing leads to 1, and again to 2, the unedited picture.
   */
  _undo(): void {
    this._jumpToHistory(this._model.getProperty('/historyIndex') + 1);
  }

  _jumpToHistory(index: number): void {
    this._editor._jumpToHistory(index);
    this._resetCurrentPanel();
  }

  _getHistoryPopover(): Popover {
    this._historyPopover ??= historyPopover.create(this);
    return this._historyPopover;
  }

  // tools

  setMode(mode: ImageEditorContainerTool): this {
    // The last argument suppresses a new rendering.
    this.setProperty('mode', mode, true);
    // While nothing can be edited, only the property is stored, and _onImageLoaded switches to it
    // later. A tool that is already shown isn't started again, which would reset its type.
    if (this._model.getProperty('/enabled') && this._model.getProperty('/mode') !== mode) {
      this._switchTool(this.getMode());
    }
    return this;
  }

  /**
   * The name of the method is put together, so Crop calls _setModeCrop. Another tool needs such a
   * method as well as an entry in _tools.
   */
  _switchTool(tool: ImageEditorContainerTool): void {
    this[`_setMode${tool}`]();
  }

  /** The pressed button can't be used any more, so the focus goes on to the tool's settings. */
  _onButtonPress(tool: ImageEditorContainerTool): void {
    this.getImageEditor()?.cancelPreview();
    this._switchTool(tool);
    const item = this._panel.getCurrentItem();
    if (item) {
      this._focusOnItem(item);
    }
  }

  _setModeTransform(key: TransformType = 'Resize'): void {
    this._panel.show('Transform');
    this._tools.Transform.setType(key);
    this._showTool('Transform');
  }

  _setModeCrop(key: CropType = 'Rectangle'): void {
    this._panel.show('Crop');
    if (this.getImageEditor()) {
      this._tools.Crop.setType(key);
    }
    this._showTool('Crop');
    // The choice is kept in the model and handed to the tool whenever cropping starts.
    this._setScaleCropArea(this._model.getProperty('/crop/scaleCropArea'));
  }

  _setModeFilter(): void {
    this._panel.show('Filter');
    this.getImageEditor()?.setMode('Default');
    this._tools.Filter.start();
    this._showTool('Filter');
  }

  /**
   * Both places must agree: setMode compares with the model, while resetting and applying find the
   * tool through the property.
   */
  _showTool(tool: ImageEditorContainerTool): void {
    this.setProperty('mode', tool, true);
    this._model.setProperty('/mode', tool);
  }

  _setTransformTypeByKey(key: TransformType): void {
    this._tools.Transform.setType(key);
  }

  _setCropTypeByKey(key: CropType): void {
    this._tools.Crop.setType(key);
  }

  _setRatioByKey(key: CropType): void {
    this._tools.Crop.setRatioByType(key);
  }

  _setScaleCropArea(isScaled: boolean): void {
    this._tools.Crop.setScaled(isScaled);
  }

  _setSize(width: number, height: number, isRelative?: boolean): void {
    this._tools.Transform.setSize(width, height, isRelative);
  }

  /** Takes back what the active tool has not applied. */
  _resetCurrentPanel(): void {
    this.getImageEditor()?.cancelPreview();
    this._tools[this.getMode()].reset();
    this._resetValueStates();
  }

  _applyPreview(): void {
    this._editor.applyPreview();
    this._resetValueStates();
    this._tools[this.getMode()].apply();
  }

  _resetValueStates(): void {
    for (const path of CHECKED) {
      // For /crop/width this writes /crop/widthValueState, and the next line
      // /crop/widthValueStateText.
      this._model.setProperty(`${path}ValueState`, 'None');
      this._model.setProperty(`${path}ValueStateText`, '');
    }
  }

  /** An item that is still to be rendered gets the focus then. */
  _focusOnItem(item: ListItemBase): void {
    if (item.getDomRef()) {
      // An open history popover keeps the focus.
      if (!this._historyPopover?.isOpen()) {
        item.focus();
      }
      return;
    }
    const delegate = {
      onAfterRendering: () => {
        // Removed at once, or each later rendering of the item would take the focus again.
        item.removeEventDelegate(delegate);
        item.focus();
        const list = item.getParent();
        if (list instanceof List) {
          list._startItemNavigation();
        }
      },
    };
    item.addEventDelegate(delegate);
  }

  // what the tools show

  _updateToolbarsContent(): void {
    this._toolbars.update();
  }

  _refreshGridListsItems(): void {
    sizeLists.addCustomItems(this);
  }

  _refreshImageSize(): void {
    const editor = this._editor;
    if (editor?.getLoaded()) {
      sizeLists.showImageSize(this, editor.getWidth(), editor.getHeight());
      this._tools.Transform.showSize(editor.getWidth(), editor.getHeight());
    }
  }

  /** The previews of all filters show the same small picture. */
  _updateOrigThumbnail(): void {
    const { _oCanvas: picture } = this._editor;
    const factor = THUMBNAIL_SIZE / Math.max(picture.width, picture.height);
    // Setting the size also empties a canvas, so nothing of the former picture shines through a
    // transparent one.
    this._thumbnail.width = Math.round(picture.width * factor);
    this._thumbnail.height = Math.round(picture.height * factor);

    // A side can round to 0: 3000 by 4 has the factor 0.1, which makes the height 0.4 and then 0.
    // There is nothing to draw then.
    if (this._thumbnail.width && this._thumbnail.height) {
      const { width, height } = this._thumbnail;
      this._thumbnail.getContext('2d')?.drawImage(picture, 0, 0, width, height);
    }
    this._showThumbnail();
  }

  /**
   * Runs after a rendering and after a new thumbnail, as either can come first. Without the
   * element it does nothing, and the next rendering catches up.
   */
  _showThumbnail(): void {
    const { width, height } = this._thumbnail;
    const element = this.getDomRef('origThumbnail');
    if (element && this._model.getProperty('/enabled')) {
      element.setAttribute('href', this._thumbnail.toDataURL());
      element.setAttribute('viewBox', `0 0 ${width} ${height}`);
    }
  }
}
export default ImageEditorContainer;
