import Log from '../../base/Log.ts';
import type { Element as ControlElement } from './Element.ts';
import { Lib } from './Lib.ts';

/** Where the text of a hint comes from; one of these is given. */
export interface HintSource {
  /** A command of the component, whose shortcut is the text. */
  commandName?: string;
  message?: string;
  /** Key of a text of the control's library. */
  messageBundleKey?: string;
}

/** The text that tells users of a shortcut. */
export class ShortcutHint {
  oControl: ControlElement;
  oConfig: HintSource;

  constructor(control: ControlElement, source: HintSource) {
    this.oControl = control;
    this.oConfig = source;
  }

  _getShortcutText(): string | undefined {
    const { commandName, message, messageBundleKey } = this.oConfig;
    if (commandName) {
      return getShortcutOf(commandName, this.oControl);
    }
    if (message) {
      return message;
    }
    const library = this.oControl.getMetadata().getLibraryName();
    return messageBundleKey && Lib.getResourceBundleFor(library).getText(messageBundleKey);
  }
}

/** The module is there when a component has commands. */
function getShortcutOf(commandName: string, control: ControlElement): string | undefined {
  const executions = kaw.ui.require('kaw/ui/core/CommandExecution');
  const command = executions?.find(control, commandName)?._getCommandInfo();
  if (!command) {
    Log.error(`Error on retrieving command shortcut. Command ${commandName} was not found!`);
  }
  return command?.shortcut;
}

export default ShortcutHint;
