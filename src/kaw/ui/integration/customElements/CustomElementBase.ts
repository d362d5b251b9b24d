/**
 * Offers a control as a custom element. Its properties are those of the element, and attributes too:
 * "data-mode" for `dataMode`. Its events are events of the element, with their parameters as `detail`.
 */
import parseJSON from '../../../base/util/parseJSON.ts';
import type { Event as ControlEvent } from '../../base/Event.ts';
import type { Control } from '../../core/Control.ts';
import cardLog from '../util/cardLog.ts';

export interface ElementSettings<Kind extends Control> {
  /** Properties of the control that the element doesn't offer. */
  privateProperties?: string[];
  /** Further properties, each with what setting it does. */
  customProperties?: Record<string, (control: Kind, value: unknown) => void>;
  methods?: Record<string, (control: Kind) => unknown>;
}

export interface ControlElement<Kind extends Control> extends HTMLElement {
  /** Made on first use, and destroyed when the element has left the document. */
  getControl(): Kind;
}

type ControlClass<Kind> = (new () => Kind) & Pick<typeof Control, 'getMetadata'>;

const CustomElementBase = {
  extend<Kind extends Control>(
    controlClass: ControlClass<Kind>,
    { privateProperties = [], customProperties = {}, methods = {} }: ElementSettings<Kind> = {},
  ): new () => ControlElement<Kind> {
    const metadata = controlClass.getMetadata();
    const own = Object.values(metadata.getAllProperties()).filter(
      ({ name }) => !privateProperties.includes(name),
    );
    const setters = new Map<string, (control: Kind, value: unknown) => void>([
      ...own.map((info) => [info.name, info.set.bind(info)] as const),
      ...Object.entries(customProperties),
    ]);
    const namesByAttribute = new Map([...setters.keys()].map((name) => [hyphenate(name), name]));

    class CustomElement extends HTMLElement {
      static observedAttributes = [...namesByAttribute.keys()];

      /** What has been set, for a control that has to be made again. */
      values = new Map<string, unknown>();
      control: Kind | undefined;

      getControl(): Kind {
        if (!this.control) {
          this.control = new controlClass();
          forwardEvents(this.control, this);
          for (const [name, value] of this.values) {
            setters.get(name)?.(this.control, value);
          }
        }
        return this.control;
      }

      setValue(name: string, value: unknown): void {
        setters.get(name)?.(this.getControl(), value);
        this.values.set(name, value);
      }

      connectedCallback(): void {
        if (!this.getControl().getParent()) {
          this.getControl().placeAt(this);
        }
      }

      /** An element that is only being moved keeps its control. */
      async disconnectedCallback(): Promise<void> {
        await Promise.resolve();
        if (!this.isConnected) {
          const area = this.control?.getUIArea();
          this.control?.destroy();
          this.control = undefined;
          // an element with the same id may have come in its place, and has the area now
          if (area?.getRootNode() === this) {
            area.destroy();
          }
        }
      }

      attributeChangedCallback(attribute: string, _old: string | null, text: string | null): void {
        const name = namesByAttribute.get(attribute)!;
        try {
          this.setValue(name, fromAttribute(text, metadata.getProperty(name)?.type));
        } catch (error) {
          cardLog.error(`The attribute "${attribute}" has no valid value`, error);
        }
      }
    }

    for (const name of setters.keys()) {
      const info = metadata.getProperty(name);
      Object.defineProperty(CustomElement.prototype, name, {
        get(this: CustomElement) {
          return info ? info.get(this.getControl()) : this.values.get(name);
        },
        set(this: CustomElement, value: unknown) {
          this.setValue(name, value);
        },
      });
    }
    for (const [name, method] of Object.entries(methods)) {
      Object.defineProperty(CustomElement.prototype, name, {
        value(this: CustomElement) {
          return method(this.getControl());
        },
      });
    }
    return CustomElement;
  },

  /** Does nothing where the platform has no custom elements, or the name is taken. */
  define(tagName: string, elementClass: CustomElementConstructor): void {
    if (window.customElements && !customElements.get(tagName)) {
      customElements.define(tagName, elementClass);
    }
  },
};

function forwardEvents(control: Control, element: HTMLElement): void {
  for (const name of Object.keys(control.getMetadata().events.public)) {
    control.attachEvent(name, (event: ControlEvent) => {
      const detail = event.getParameters();
      if (!element.dispatchEvent(new CustomEvent(name, { detail, cancelable: true }))) {
        event.preventDefault();
      }
    });
  }
}

/** Records and lists are written as JSON. A removed attribute gives the default. */
function fromAttribute(text: string | null, type = 'string'): unknown {
  if (text === null) {
    return undefined;
  }
  if (type === 'boolean') {
    return text !== 'false';
  }
  if (type === 'int' || type === 'float') {
    return Number(text);
  }
  return /^(any|object)|\[\]$/.test(type) && /^\s*[{[]/.test(text) ? parseJSON(text) : text;
}

function hyphenate(name: string): string {
  return name.replace(/[A-Z]/g, (letter) => `-${letter.toLowerCase()}`);
}

export default CustomElementBase;
