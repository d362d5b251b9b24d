/**
 * Shows the shortcuts of a control: a small text at one of its nodes, while that has the focus or the
 * pointer. Phones have no keys, so there are no hints on them.
 */
import type { Event } from '../base/Event.ts';
import { type EventHandler, EventProvider } from '../base/EventProvider.ts';
import Device from '../Device.ts';
import type { ControlEvent } from '../events/ControlEvent.ts';
import type { Control } from './Control.ts';
import { Element as ControlElement } from './Element.ts';
import { InvisibleText } from './InvisibleText.ts';
import { type HintSource, ShortcutHint } from './ShortcutHint.ts';
import HintPopup from './shortcut/HintPopup.ts';
import HintRegistry from './shortcut/HintRegistry.ts';

export interface HintConfig {
  /** Id of the node that shows the hint, or what follows the control's id in it. */
  domrefid?: string;
  domrefid_suffix?: string;
  /** A control event. Its listener may be that of a command, which has a shortcut. */
  event?: string;
  message?: string;
  messageBundleKey?: string;
  /** Offset from the node: two numbers of pixels, "0 8" by default. */
  position?: string;
  /** Screen readers read the hint as part of the control's description. */
  addAccessibilityLabel?: boolean;
}

export interface HintInfo extends Omit<HintConfig, 'domrefid' | 'domrefid_suffix'> {
  /** Id of the node. */
  id: string;
  /** The node. */
  ref?: HTMLElement;
}

/** A control with hints. */
type HintedControl = Control & {
  _shortcutHintsMixin?: ShortcutHintsMixin;
  _shortcutInvisibleText?: InvisibleText;
  _getTitleAttribute?(nodeId: string): string | undefined;
  getAriaDescribedBy?(): string[];
};

/** Ids of the controls that have hints. */
const controlIds = new Set<string>();

export class ShortcutHintsMixin {
  sControlId: string;
  _hintConfigs: HintConfig[] = [];

  constructor(control: Control) {
    this.sControlId = control.getId();
  }

  /** Adds a hint. The event whose listener has the shortcut may be that of another control. */
  static addConfig(
    control: HintedControl,
    config: HintConfig,
    eventSource: Control = control,
  ): void {
    const isSwitchedOff = window.location.search.includes('kaw-ui-xx-noshortcuthints=true');
    if (Device.system.phone || isSwitchedOff) {
      return;
    }
    control._shortcutHintsMixin ??= new ShortcutHintsMixin(control);
    const mixin = control._shortcutHintsMixin;
    mixin._hintConfigs.push(config);
    mixin.initHint(config, eventSource);
  }

  initHint(config: HintConfig, control: Control): void {
    const { id, message, messageBundleKey, event: eventId } = this._getShortcutHintInfo(config);
    if (message) {
      this.register(id, { message }, control);
    } else if (messageBundleKey) {
      this.register(id, { messageBundleKey }, control);
    } else if (eventId) {
      const listeners = EventProvider.getEventList(control)[eventId] ?? [];
      const [commandName] = listeners
        .map(({ fFunction }) => getCommandName(fFunction))
        .filter(Boolean);
      if (commandName) {
        this.register(id, { commandName }, control);
      } else {
        this._waitForCommand(id, eventId, control);
      }
    }
  }

  register(nodeId: string, source: HintSource, control: Control): void {
    const owner = this._getControl();
    if (!owner) {
      return; // the event that has got a command outlives the control
    }
    if (!controlIds.has(this.sControlId)) {
      this._attachToEvents(owner);
      wrapExit(owner, (exit) => {
        exit();
        this.deregister();
      });
      controlIds.add(this.sControlId);
    }
    HintRegistry.add(nodeId, new ShortcutHint(control, source));
    // the node has no title now, and the description may change
    owner.invalidate();
  }

  deregister(): void {
    controlIds.delete(this.sControlId);
    for (const { id } of this._hintConfigs.map((config) => this._getShortcutHintInfo(config))) {
      HintRegistry.remove(id);
      if (HintPopup.isShownFor(id)) {
        HintPopup.hide();
      }
    }
    this._hintConfigs = [];
  }

  getRegisteredShortcutInfos(): HintInfo[] {
    return this._hintConfigs
      .map((config) => this._getShortcutHintInfo(config))
      .filter(({ id }) => HintRegistry.isDOMIDRegistered(id));
  }

  /** Takes the infos of one node. */
  showShortcutHint(infos: HintInfo[]): void {
    const { id, ref, position = '0 8' } = infos[0]!;
    const hint = HintRegistry.getText(id);
    const tooltip = this._getControlTooltips()[id]?.tooltip;
    const text = tooltip && hint ? `${tooltip} (${hint})` : tooltip || hint;
    if (text && ref) {
      HintPopup.show(text, ref, position);
    }
  }

  /** By the id of the node. */
  _getControlTooltips(): Record<string, { tooltip: string }> {
    const control = this._getControl();
    const tooltips: Record<string, { tooltip: string }> = {};
    for (const { id } of this.getRegisteredShortcutInfos()) {
      const tooltip = control?._getTitleAttribute
        ? control._getTitleAttribute(id)
        : control?.getTooltip_AsString();
      if (tooltip) {
        tooltips[id] = { tooltip };
      }
    }
    return tooltips;
  }

  _updateShortcutHintAccLabel({ id, addAccessibilityLabel }: HintInfo): void {
    const control = this._getControl();
    if (!addAccessibilityLabel || !control?.getAriaDescribedBy) {
      return;
    }
    const hint = HintRegistry.getText(id);
    const description = getDescription(control).setText(hint).getId();
    const isLinked = control.getAriaDescribedBy().includes(description);
    if (!hint) {
      control.removeAssociation('ariaDescribedBy', description);
    } else if (!isLinked) {
      control.addAssociation('ariaDescribedBy', description);
    }
  }

  _getShortcutHintInfo(config: HintConfig): HintInfo {
    const { domrefid, domrefid_suffix, ...info } = config;
    return { ...info, id: domrefid ?? this.sControlId + (domrefid_suffix ?? '') };
  }

  _getControl(): HintedControl | undefined {
    return ControlElement.getElementById(this.sControlId);
  }

  /** A command may come to the event later. */
  _waitForCommand(nodeId: string, eventId: string, control: Control): void {
    control.attachEvent('EventHandlerChange', (event: Event) => {
      const { EventId, type, func } = event.getParameters();
      const commandName = getCommandName(func);
      if (type === 'listenerAttached' && EventId === eventId && commandName) {
        this.register(nodeId, { commandName }, control);
      }
    });
  }

  _attachToEvents(control: Control): void {
    const show = (event: ControlEvent) => this._showAt(event.target);
    const hide = ({ relatedTarget }: ControlEvent) => HintPopup.leaveFor(relatedTarget);
    control.addDelegate({
      canSkipRendering: true,
      onfocusin: show,
      onmouseover: show,
      onfocusout: hide,
      onmouseout: hide,
      onBeforeRendering: () => {
        for (const info of this.getRegisteredShortcutInfos()) {
          this._updateShortcutHintAccLabel(info);
        }
      },
    });
  }

  /** The innermost node around the target counts. */
  _showAt(target: Node): void {
    const infos = this.getRegisteredShortcutInfos()
      .map((info) => ({ ...info, ref: document.getElementById(info.id) }))
      .filter((info): info is typeof info & { ref: HTMLElement } => !!info.ref?.contains(target));
    const innermost = infos.find(({ ref }) =>
      infos.every((other) => other.ref === ref || !ref.contains(other.ref)),
    );
    if (innermost) {
      this.showShortcutHint(infos.filter(({ id }) => id === innermost.id));
    }
  }
}
export default ShortcutHintsMixin;

/** Listeners that run a command carry its name. */
function getCommandName(
  handler: EventHandler & { _kawui_commandName?: string },
): string | undefined {
  return handler._kawui_commandName;
}

/** The hidden text that describes a control. It goes before the control does. */
function getDescription(control: HintedControl): InvisibleText {
  if (!control._shortcutInvisibleText) {
    const text = new InvisibleText().toStatic();
    wrapExit(control, (exit) => {
      text.destroy();
      exit();
    });
    control._shortcutInvisibleText = text;
  }
  return control._shortcutInvisibleText;
}

function wrapExit(control: Control, run: (exit: () => void) => void): void {
  const { exit } = control;
  control.exit = function (this: Control, ...args) {
    run(() => exit?.apply(this, args));
  };
}
