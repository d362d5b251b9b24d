/**
 * The toolbars around an editor: one for the large layout, three for the small one. Only those of one
 * layout are rendered at a time, since both show the application's own controls.
 */
import { Button } from '../../../../../m/Button.ts';
import { Label } from '../../../../../m/Label.ts';
import { Switch } from '../../../../../m/Switch.ts';
import { ToggleButton } from '../../../../../m/ToggleButton.ts';
import { Toolbar } from '../../../../../m/Toolbar.ts';
import { ToolbarSeparator } from '../../../../../m/ToolbarSeparator.ts';
import { ToolbarSpacer } from '../../../../../m/ToolbarSpacer.ts';
import type { Settings } from '../../../../../ui/base/declared.ts';
import type { Event } from '../../../../../ui/base/Event.ts';
import type { ManagedObject } from '../../../../../ui/base/ManagedObject.ts';
import { ManagedObjectWatcher } from '../../../../../ui/base/ManagedObjectWatcher.ts';
import type { Control } from '../../../../../ui/core/Control.ts';
import { ControlProxy } from '../../ControlProxy.ts';
import type { ImageEditorContainerTool } from '../../library.ts';
import withTexts from '../../util/withTexts.ts';
import type { ImageEditorContainer } from '../ImageEditorContainer.ts';
import icons from './icons.ts';

/** The suffixes of the ids of what stands in a toolbar. */
const SUFFIXES = {
  header: {
    filter: 'filterButton',
    crop: 'cropButton',
    transform: 'transformButton',
    undo: 'undoButton',
    history: 'historyButton',
    zoomIn: 'zoominButton',
    zoomOut: 'zoomoutButton',
    zoomToFit: 'zoomToFitButton',
    zoomLabel: 'zoomLabel',
    separator: 'separator',
  },
  mobileZoom: {
    zoomIn: 'mobileZoominButton',
    zoomLabel: 'mobileZoomLabel',
    zoomOut: 'mobilezoomoutButton',
    zoomToFit: 'mobileZoomToFitButton',
    scaleSwitch: 'mobileScaleSwitch',
    scaleLabel: 'mobileScaleLabel',
  },
  mobileFooter: {
    filter: 'mobileFilterButton',
    crop: 'mobileCropButton',
    transform: 'mobileTransformButton',
    undo: 'mobileUndoButton',
    history: 'mobileHistoryButton',
    apply: 'mobileApplyButton',
  },
} as const;

/**
 * One id per role of the named toolbar, so asking for a role that toolbar doesn't have fails to
 * compile.
 */
type ToolbarIds<Name extends keyof typeof SUFFIXES> = Record<keyof (typeof SUFFIXES)[Name], string>;

const CLASS = 'kawSuiteUiCommonsImageEditorContainer';
const MOBILE = `${CLASS}MobileToolbar`;

/**
 * The tools that own a toggle button in both layouts. 'History' may be among the enabled buttons
 * too, but it is left out here so that destroyDisabledButtons() never touches the history buttons.
 */
const toolNames: ImageEditorContainerTool[] = ['Filter', 'Transform', 'Crop'];

/**
 * Two kinds of controls stand in the toolbars. Those in _controls are made once per id and put
 * back at each update(), while those in _passing are destroyed and made anew. A control added here
 * has to go through _keep() or _pass(), or destroy() won't reach it.
 */
export class Toolbars {
  readonly _container: ImageEditorContainer;
  readonly header = new Toolbar({ enabled: '{/enabled}' }).addStyleClass(`${CLASS}HeaderToolbar`);
  /** Shows only controls of the application, and itself only if there are any. */
  readonly mobileHeader = new Toolbar({ enabled: '{/enabled}', visible: false });
  readonly mobileZoom = new Toolbar({ enabled: '{/enabled}' });
  readonly mobileFooter = new Toolbar({ enabled: '{/enabled}' });
  /** The controls that stay when the toolbars are filled again, by their ids. */
  readonly _controls = new Map<string, Control>();
  /**
   * The spacers and proxies of the last update().
   */
  _passing: Control[] = [];
  readonly _watcher: ManagedObjectWatcher;

  constructor(container: ImageEditorContainer) {
    this._container = container;
    const mobile = [this.mobileHeader, this.mobileZoom, this.mobileFooter];
    for (const toolbar of [this.header, ...mobile]) {
      // Bindings such as '{/enabled}' are resolved against this model. As dependents the toolbars
      // share the container's lifetime, which is why destroy() leaves them alone.
      container.addDependent(toolbar.setModel(container._model));
    }
    for (const toolbar of mobile) {
      toolbar.addStyleClass(MOBILE);
    }
    this.mobileFooter._applyContextClassFor('footer');
    // Visibility follows the content itself, so neither update() nor _addCustomControls() has to
    // set it when the toolbar is emptied or filled.
    this._watcher = new ManagedObjectWatcher(() =>
      this.mobileHeader.setVisible(this.mobileHeader.getContent().length > 0),
    );
    this._watcher.observe(this.mobileHeader, { aggregations: ['content'] });
    // Filled only here: the zoom items depend neither on the enabled tools nor on the
    // application's controls, so update() leaves this toolbar as it is.
    this._fillZoomToolbar();
  }

  static idsOf<Name extends keyof typeof SUFFIXES>(
    container: ImageEditorContainer,
    name: Name,
  ): ToolbarIds<Name> {
    // The role 'undo' of 'header', for example, becomes container.getId('undoButton'). The layouts
    // use different suffixes, so their buttons can exist side by side.
    return Object.fromEntries(
      Object.entries(SUFFIXES[name]).map(([role, suffix]) => [role, container.getId(suffix)]),
    ) as ToolbarIds<Name>;
  }

  /** The toolbars themselves are the container's to destroy. */
  destroy(): void {
    // Disconnected before the controls go, so that changes to the mobile header's content no
    // longer set its visibility during the teardown.
    this._watcher.disconnect();
    for (const control of [...this._controls.values(), ...this._passing]) {
      control.destroy();
    }
  }

  /**
   * True only for the four toolbars themselves, not for what stands in them.
   */
  includes(control: ManagedObject): boolean {
    return [this.header, this.mobileHeader, this.mobileZoom, this.mobileFooter].some(
      (toolbar) => toolbar === control,
    );
  }

  /** Fills them with the tools that are enabled, and with the application's controls. */
  update(): void {
    const { header, mobileHeader, mobileFooter } = this;
    const ids = Toolbars.idsOf(this._container, 'header');
    const mobileIds = Toolbars.idsOf(this._container, 'mobileFooter');
    const enabled = this._container.getEnabledButtons();

    // This only takes the controls out. The kept ones live on in _controls and are added again
    // below, in the order of the calls.
    for (const toolbar of [header, mobileHeader, mobileFooter]) {
      toolbar.removeAllContent();
    }
    for (const control of this._passing) {
      control.destroy();
    }
    this._passing = [];
    // Has to run before the tool buttons are added. The buttons of a tool that is no longer
    // enabled would otherwise stay in _controls without a toolbar.
    this.destroyDisabledButtons();

    add(header, this.createUndoButton(ids.undo), this.createHistoryButton(ids.history));
    add(
      mobileFooter,
      this.createUndoButton(mobileIds.undo),
      this.createHistoryButton(mobileIds.history),
    );
    add(
      header,
      ...this._createZoomItems(ids),
      this._keep(ids.separator, (id) => new ToolbarSeparator(id)),
    );

    for (const name of enabled) {
      // The history buttons were added above. Without this check, idOfTool() would find their ids,
      // _keep() would return the same controls, and they would be added a second time.
      if (name !== 'History') {
        add(header, this.createToolButton(idOfTool(ids, name), name));
        add(mobileFooter, this.createToolButton(idOfTool(mobileIds, name), name));
      }
    }
    // The spacer takes up the free room, which moves the application's controls to the end here
    // and the apply button to the end of the footer. Each toolbar needs its own, since a control
    // has one parent.
    add(header, this._pass(new ToolbarSpacer()));
    add(mobileFooter, this._pass(new ToolbarSpacer()), this._createApplyButton(mobileIds.apply));
    this._addCustomControls();
  }

  /** A tool that is enabled again gets new buttons. */
  destroyDisabledButtons(): void {
    const enabled: string[] = this._container.getEnabledButtons();
    for (const name of toolNames.filter((tool) => !enabled.includes(tool))) {
      for (const toolbar of ['header', 'mobileFooter'] as const) {
        const id = idOfTool(Toolbars.idsOf(this._container, toolbar), name);
        this._controls.get(id)?.destroy();
        // The entry must go together with the control, or _keep() would hand out a destroyed
        // button once the tool is enabled again.
        this._controls.delete(id);
      }
    }
  }

  _addCustomControls(): void {
    const controls = this._container.getCustomToolbarControls();
    // A spacer alone would count as content and make the mobile header visible, so it is added
    // only if controls follow.
    if (controls.length > 0) {
      add(this.mobileHeader, this._pass(new ToolbarSpacer()));
    }
    for (const control of controls) {
      for (const toolbar of [this.header, this.mobileHeader]) {
        // Both toolbars show the same control, each through a proxy of its own. It is the proxies
        // that are handed to _pass() and destroyed at the next update.
        add(toolbar, this._pass(new ControlProxy({ control })));
      }
    }
  }

  _fillZoomToolbar(): void {
    const ids = Toolbars.idsOf(this._container, 'mobileZoom');
    // The label is made before its switch, which works because labelFor takes an id. Both are
    // visible only while the crop tool is active.
    const label = this._keep(ids.scaleLabel, (id) =>
      withTexts(
        new Label(id, {
          labelFor: ids.scaleSwitch,
          visible: isTool('Crop'),
        }),
        { text: 'IMGEDITOR_SCALE_CROP_AREA' },
      ),
    );
    const scaleSwitch = this.createScaleSwitch(ids.scaleSwitch);
    add(this.mobileZoom, ...this._createZoomItems(ids), scaleSwitch, label);
  }

  // what stands in them

  createUndoButton(id: string): Control {
    return this._createIconButton(id, 'UNDO', () => this._container._undo(), {
      parts: [{ path: '/history' }, { path: '/historyIndex' }],
      // The last entry is the original, where there is nothing left to undo. With three entries
      // the button is enabled at index 0 and 1 and disabled at index 2.
      formatter: (history: unknown[], index: number) =>
        history.length > 1 && index < history.length - 1,
    });
  }

  createHistoryButton(id: string): Control {
    const open = (event: Event<object, Button>) => {
      this._container._resetValueStates();
      // The header and the footer each have a history button, so the popover opens at the one that
      // was pressed.
      this._container._getHistoryPopover().openBy(event.getSource());
    };
    return this._createIconButton(id, 'HISTORY', open, {
      path: '/history',
      // The original counts as an entry, so a length of 1 means that there are no edits to list.
      formatter: (history: unknown[]) => history.length > 1,
    });
  }

  createScaleSwitch(id: string): Control {
    return this._keep(id, () =>
      new Switch(id, {
        type: 'AcceptReject',
        state: '{/crop/scaleCropArea}',
        visible: isTool('Crop'),
        change: (event) => this._container._setScaleCropArea(event.getParameter('state')),
      }).addStyleClass('kawUiTinyMarginEnd'),
    );
  }

  /** The active tool is pressed, and can't be pressed again. */
  createToolButton(id: string, tool: ImageEditorContainerTool): Control {
    // The upper-case name serves as a key twice: 'Crop' leads to icons.CROP and to the text
    // IMGEDITOR_PANEL_CROP.
    const name = tool.toUpperCase() as 'TRANSFORM' | 'CROP' | 'FILTER';
    // The binding of pressed is one-way, because a toggle button changes that property itself when
    // pressed and its boolean must not end up in /mode. The mode is left to the container's
    // _onButtonPress().
    const settings = {
      type: 'Transparent',
      icon: icons[name],
      pressed: { ...isTool(tool), mode: 'OneWay' },
      enabled: { path: '/mode', formatter: (mode: string) => mode !== tool },
      press: () => this._container._onButtonPress(tool),
    } as const;
    return this._keep(id, () =>
      withTexts(new ToggleButton(id, settings), { tooltip: `IMGEDITOR_PANEL_${name}` }),
    );
  }

  _createZoomItems(
    ids: Record<'zoomIn' | 'zoomLabel' | 'zoomOut' | 'zoomToFit', string>,
  ): Control[] {
    const container = this._container;
    // Rounded for display only: a zoom of 66.6 reads "67 %", while the model keeps its value.
    const text = { path: '/zoom', formatter: (level: number) => `${Math.round(level)} %` };
    return [
      this._createIconButton(ids.zoomIn, 'ZOOMIN', () => container._zoom('zoomIn')),
      this._keep(ids.zoomLabel, (id) => new Label(id, { text })),
      this._createIconButton(ids.zoomOut, 'ZOOMOUT', () => container._zoom('zoomOut')),
      this._createIconButton(ids.zoomToFit, 'ZOOMTOFIT', () => container._zoomToFit()),
    ];
  }

  _createApplyButton(id: string): Control {
    const press = () => this._container._applyPreview();
    return this._keep(id, () => withTexts(new Button(id, { press }), { text: 'IMGEDITOR_APPLY' }));
  }

  _createIconButton(
    id: string,
    name: 'UNDO' | 'HISTORY' | 'ZOOMIN' | 'ZOOMOUT' | 'ZOOMTOFIT',
    press: (event: Event<object, Button>) => void,
    enabled: Settings<Button>['enabled'] = true,
  ): Control {
    // The history button shows an arrow, as icons has no HISTORY entry. Its tooltip still uses the
    // name HISTORY.
    const icon = icons[name === 'HISTORY' ? 'DROPDOWN' : name];
    const settings = { type: 'Transparent', icon, enabled, press } as const;
    return this._keep(id, () =>
      withTexts(new Button(id, settings), { tooltip: `IMGEDITOR_PANEL_${name}` }),
    );
  }

  /** The control with the id, which is made once. */
  _keep(id: string, create: (id: string) => Control): Control {
    // For a known id create() isn't called, so settings passed on a later call have no effect.
    // Whatever has to change afterwards must be bound to the model.
    const control = this._controls.get(id) ?? create(id);
    this._controls.set(id, control);
    return control;
  }

  /** For controls that go when the toolbars are filled again. */
  _pass<Passing extends Control>(control: Passing): Passing {
    this._passing.push(control);
    return control;
  }
}

/**
 * A binding that is true while the given tool is active. It serves for visible as it is, and for
 * pressed with a binding mode added.
 */
function isTool(tool: ImageEditorContainerTool) {
  return { path: '/mode', formatter: (mode: string) => mode === tool };
}

function idOfTool(ids: Record<'filter' | 'crop' | 'transform', string>, tool: string): string {
  // The roles in SUFFIXES are the tool names in lower case, so 'Transform' finds ids.transform.
  // The cast only satisfies the compiler.
  return ids[tool.toLowerCase() as 'crop'];
}

function add(toolbar: Toolbar, ...controls: Control[]): void {
  for (const control of controls) {
    toolbar.addContent(control);
  }
}

export default Toolbars;
