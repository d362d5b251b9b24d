/**
 * Ties a command of the component's manifest to the control among whose dependents it stands: the
 * shortcut works inside that control, and the controls there find the state of the command, and of
 * those of all enclosing controls, in the model "$cmd".
 */
import Log from '../../base/Log.ts';
import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import type { ManagedObject } from '../base/ManagedObject.ts';
import type { JSONModel } from '../model/json/JSONModel.ts';
import owners from './component/owners.ts';
import type { Command } from './component/types.ts';
import { Element } from './Element.ts';
import Shortcut from './Shortcut.ts';

/** The states of one control's commands. Its prototype is the record of the enclosing control. */
type ScopeRecord = Record<string, { enabled: boolean; id: string; visible: boolean }>;

const MODEL = '$cmd';

export class CommandExecution extends Element {
  static {
    declareClass(this, 'kaw.ui.core.CommandExecution', {
      metadata: {
        library: 'kaw.ui.core',
        properties: {
          command: { type: 'string' },
          enabled: { type: 'boolean', defaultValue: true },
          /** An invisible command leaves its shortcut to the enclosing controls. */
          visible: { type: 'boolean', defaultValue: true },
        },
        events: { execute: {} },
      },
    });
  }

  declare bSkipUpdate: boolean;
  declare oCommand: Command | null | undefined;
  /** The parent, while this object has a command to offer there. */
  declare _scope: Element | undefined;
  declare _hasShortcut: boolean;

  constructor(...args: Arguments<CommandExecution>) {
    super(...args);
  }

  /** The execution of that command that is nearest to the control. */
  static find(control: ManagedObject | null, command: string): CommandExecution | undefined {
    for (let scope = control; scope; scope = scope.getParent()) {
      const found = (scope instanceof Element ? scope.getDependents() : []).filter(
        (dependent): dependent is CommandExecution =>
          dependent instanceof CommandExecution && dependent.getCommand() === command,
      );
      if (found.length > 0) {
        return found.at(-1);
      }
    }
    return undefined;
  }

  trigger(): void {
    if (this.getVisible() && this.getEnabled()) {
      this.fireExecute();
    }
  }

  setCommand(command: string | null | undefined): this {
    if (this.getCommand()) {
      Log.error("The 'command' property can only be applied initially!");
      return this;
    }
    return this.setProperty('command', command, true);
  }

  setVisible(visible: boolean | null | undefined): this {
    this.setProperty('visible', visible, true);
    this._updateShortcut(this.getVisible());
    this._publish();
    return this;
  }

  setEnabled(enabled: boolean | null | undefined): this {
    this.setProperty('enabled', enabled, true);
    this._publish();
    return this;
  }

  override setParent(parent: ManagedObject | null, name?: string | null, quiet?: boolean): this {
    super.setParent(parent, name, quiet);
    if (!(parent instanceof Element)) {
      return this;
    }
    if (!this._getCommandInfo()) {
      Log.error(
        `${this}: Command '${this.getCommand()}' is not defined in component manifest. No shortcut will be registered.`,
      );
      return this;
    }
    this._scope = parent;
    // the model may come later, and the enclosing control may change
    parent.attachModelContextChange(this._followScope, this);
    this._updateShortcut(this.getVisible());
    this._publish();
    return this;
  }

  /** Moving, removing and destroying all pass here. */
  override _leaveParent(): void {
    const scope = this._scope;
    if (scope) {
      scope.detachModelContextChange(this._followScope, this);
      this._updateShortcut(false);
      this._scope = undefined;
      this._cleanupContext(scope);
    }
    super._leaveParent();
  }

  /** A copy of the definition, which is kept once it has been found. */
  _getCommandInfo(): Command | null {
    if (!this.oCommand) {
      let owner = owners.of(this);
      for (let link = this.getParent(); !owner && link?.getParent(); link = link.getParent()) {
        owner = owners.of(link);
      }
      const definition = owner?.getCommand(this.getCommand());
      this.oCommand = definition ? { ...definition } : null;
    }
    return this.oCommand;
  }

  _updateShortcut(isWanted: boolean): void {
    const scope = this._scope;
    const shortcut = this.oCommand?.shortcut;
    if (!scope || !shortcut) {
      return;
    }
    if (isWanted && !Shortcut.isRegistered(scope, shortcut)) {
      Shortcut.register(scope, shortcut, () => this.trigger());
      this._hasShortcut = true;
    } else if (!isWanted && this._hasShortcut) {
      Shortcut.unregister(scope, shortcut);
      this._hasShortcut = false;
    }
  }

  _followScope(): void {
    const record = this._scope && recordOf(this._scope);
    if (
      !record ||
      Object.getPrototypeOf(record) !== enclosingRecordOf(this._scope!) ||
      !Object.hasOwn(record, this.getCommand())
    ) {
      this._publish();
    }
  }

  _publish(): void {
    if (this._scope?.getModel(MODEL)) {
      this._createCommandData(enclosingRecordOf(this._scope));
    }
  }

  /** The record stays the same object, since those of inner controls are chained to it. */
  _createCommandData(enclosing: ScopeRecord | null): void {
    const scope = this._scope;
    if (this.bSkipUpdate || !scope) {
      return;
    }
    this.bSkipUpdate = true;
    try {
      this._updateContextData(Object.setPrototypeOf(recordOf(scope) ?? {}, enclosing));
      // a clone comes bound to the record of its original
      const path = `/${scope.getId()}`;
      if (scope.mObjectBindingInfos[MODEL]?.path !== path) {
        scope.bindObject({ model: MODEL, path });
      }
    } finally {
      this.bSkipUpdate = false;
    }
  }

  _updateContextData(record: ScopeRecord): void {
    const scope = this._scope!;
    const state = { enabled: this.getEnabled(), id: this.getId(), visible: this.getVisible() };
    record[this.getCommand()] = state;
    scope.getModel<JSONModel>(MODEL)!.setProperty(`/${scope.getId()}`, record);
  }

  _cleanupContext(scope: Element): void {
    const record = recordOf(scope);
    const model = scope.getModel<JSONModel>(MODEL);
    if (!model || record?.[this.getCommand()]?.id !== this.getId()) {
      return;
    }
    delete record[this.getCommand()];
    if (Object.keys(record).length === 0) {
      delete model.getData()[scope.getId()];
      if (!scope._bIsBeingDestroyed) {
        scope.unbindObject(MODEL);
      }
    }
    model.checkUpdate();
  }
}

export default CommandExecution;

function recordOf(scope: Element): ScopeRecord | undefined {
  return scope.getModel<JSONModel>(MODEL)?.getProperty(`/${scope.getId()}`) ?? undefined;
}

function enclosingRecordOf(scope: Element): ScopeRecord | null {
  return scope.oPropagatedProperties.oBindingContexts[MODEL]?.getObject() ?? null;
}
