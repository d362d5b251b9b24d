/** Makes the settings of a control from the attributes of its element. */
import future from '../../../base/future.ts';
import { DataType } from '../../base/DataType.ts';
import type { Event } from '../../base/Event.ts';
import type { ManagedMetadata } from '../../base/ManagedMetadata.ts';
import { ManagedObject, type Settings } from '../../base/ManagedObject.ts';
import { AggregationInfo } from '../../base/metadata/AggregationInfo.ts';
import { AssociationInfo } from '../../base/metadata/AssociationInfo.ts';
import { PropertyInfo } from '../../base/metadata/PropertyInfo.ts';
import { NameResolver } from '../../base/NameResolver.ts';
import { CommandExecution } from '../CommandExecution.ts';
import { CustomData } from '../CustomData.ts';
import type { IdScope } from '../mvc/view/types.ts';
import namespaces from './namespaces.ts';
import type { Locals } from './types.ts';

/** By the base class that takes them: attributes that are no settings of the metadata. */
const CREATION_ATTRIBUTES = new Map([
  ['kaw.ui.core.mvc.View', ['viewName', 'type']],
  ['kaw.ui.core.Fragment', ['fragmentName', 'type']],
]);

/** Others read these. */
const ELSEWHERE = new Set(['class', 'controllerName', 'stashed']);

const COMMAND = 'cmd:';

/**
 * One reader serves one element: read fills settings and pendingTypes, and the caller waits for
 * pendingTypes before it uses the settings. An attribute that throws ends the loop, so settings
 * then holds what came before it and nothing after it.
 */
export class AttributeReader {
  /** What has been read, also when an attribute has failed. */
  readonly settings: Settings = {};
  /** The types of bindings that are still loading. */
  readonly pendingTypes: Promise<unknown>[] = [];

  private readonly scope: IdScope;
  private readonly locals: Locals;
  private readonly async: boolean;

  constructor(scope: IdScope, locals: Locals, async: boolean) {
    this.scope = scope;
    this.locals = locals;
    this.async = async;
  }

  read(element: Element, metadata: ManagedMetadata): void {
    for (const { namespaceURI, localName, value } of element.attributes) {
      if (namespaceURI === namespaces.CUSTOM_DATA) {
        // The local name becomes the key, so an attribute such as data:level="3" of this namespace
        // gives an entry with the key "level". The type "any" still lets the value be a binding.
        const entry = {
          Type: CustomData,
          key: localName,
          value: this.toValue(value, 'any', localName),
        };
        (this.settings.customData ??= []).push(entry);
      } else if (!namespaceURI && !ELSEWHERE.has(localName)) {
        // Attributes with any other namespace fall through without a message; "core:require", for
        // one, is evaluated by loadRequired.
        this.readSetting(localName, value, metadata);
      }
    }
  }

  /**
   * The order of the cases matters: an id is scoped before the metadata is asked, and the names
   * without metadata come last, so that a real setting called "binding" or "type" wins over the
   * special meaning.
   */
  private readSetting(name: string, text: string, metadata: ManagedMetadata): void {
    const { settings } = this;
    const subject = `${this.scope.sViewName ?? 'A view'}: "${name}" of ${metadata.getName()}`;
    const info = metadata.getAllSettings()[name];

    if (name === 'id') {
      settings.id = this.scope.createId(text);
    } else if (info instanceof PropertyInfo) {
      settings[name] = this.toValue(text, info.type, name);
    } else if (info instanceof AggregationInfo) {
      // With alternative types a plain value is possible and is read as the first of them; without
      // them the text has to be a binding.
      settings[name] = info.altTypes
        ? this.toValue(text, info.altTypes[0], name)
        : this.toBinding(text, name);
    } else if (info instanceof AssociationInfo) {
      // Ids may be separated by blanks or commas: "a, b c" gives three scoped ids. Empty text
      // gives an empty list, or undefined where the association takes a single id.
      const ids = (text.match(/[^\s,]+/g) ?? []).map((id) => this.scope.createId(id));
      settings[name] = info.multiple ? ids : ids[0];
    } else if (info) {
      // Whatever the metadata knows beyond properties, aggregations and associations is treated as
      // an event.
      settings[name] = this.toListener(text, subject);
    } else if (name === 'binding') {
      const binding = this.toBinding(text, name);
      settings.objectBindings = { [binding.model]: binding };
    } else if (
      [...CREATION_ATTRIBUTES].some(([base, names]) => metadata.isA(base) && names.includes(name))
    ) {
      settings[name] = text;
    } else {
      future.errorThrows(`${subject} is unknown and is ignored`);
    }
  }

  /** A binding, or a value of the type in a form that settings don't take for one. */
  private toValue(text: string, typeName: string, name: string): unknown {
    // Three results are possible: an object is a binding, a string is text that the parser has
    // processed, and undefined means that there was nothing to parse and the raw text counts.
    const parsed = this.parse(text);
    if (typeof parsed === 'object') {
      return parsed;
    }
    const type = DataType.getType(typeName);
    if (!type) {
      throw new Error(`Property ${name} has unknown type ${typeName}`);
    }
    const value = type.parseValue(parsed ?? text, {
      context: this.scope.oController,
      locals: this.locals,
    });
    if (!type.isValid(value)) {
      future.errorThrows(`Value '${text}' is not valid for type '${type.getName()}'.`);
    }
    return ManagedObject.escapeSettingsValue(value);
  }

  private toBinding(text: string, name: string): Settings {
    const parsed = this.parse(text);
    if (typeof parsed !== 'object') {
      throw new Error(`The attribute "${name}" takes only a binding`);
    }
    return parsed;
  }

  private parse(text: string): Settings | string | undefined {
    // Text without a brace or a backslash can be neither a binding nor escaped, so "Save" skips
    // the parser.
    if (!/[{\\]/.test(text)) {
      return undefined;
    }
    const { scope, locals, async } = this;
    const result = ManagedObject.bindingParser(
      text,
      scope.oController,
      true,
      false,
      false,
      false,
      locals,
      async,
    );
    // In async mode the parser answers with a wrapper. Its promise is kept so that the control
    // isn't constructed before the types of its bindings have arrived.
    if (async) {
      this.pendingTypes.push(result.resolved);
    }
    return async ? result.bindingInfo : result;
  }

  /** ".onPress" of the controller, "Module.function" of a required module, or "cmd:Save". */
  private toListener(name: string, subject: string): unknown {
    if (name.startsWith(COMMAND)) {
      return toCommandListener(name.slice(COMMAND.length));
    }
    const context = this.scope.oController;
    const names = new NameResolver({ context, locals: this.locals });
    const handler = names.resolve(name)?.value;
    if (typeof handler !== 'function') {
      future.errorThrows(`${subject} has no listener, since "${name}" is no function`);
      return undefined;
    }
    // The holder becomes "this" of the handler: "Module.function" gives "Module", while ".onPress"
    // and a name without a dot give an empty holder and so the controller.
    const holder = name.slice(0, Math.max(0, name.lastIndexOf('.')));
    return [handler, holder ? names.resolve(holder)?.value : context];
  }
}

export default AttributeReader;

function toCommandListener(command: string) {
  // The command is looked up when the event fires, starting from its source, and nothing happens
  // if none is found there.
  const listener = (event: Event<object, ManagedObject>) =>
    CommandExecution.find(event.getSource(), command)?.trigger();
  return Object.assign(listener, { _kawui_commandName: command });
}
