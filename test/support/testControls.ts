/** Small controls with renderers of each kind, and what is needed to see them render. */
import { declareClass } from '../../src/kaw/ui/base/declareClass.ts';
import { Control } from '../../src/kaw/ui/core/Control.ts';
import ElementRegistry from '../../src/kaw/ui/core/ElementRegistry.ts';
import type { RenderManager } from '../../src/kaw/ui/core/RenderManager.ts';
import type { RendererInterface } from '../../src/kaw/ui/core/rendering/RendererInterface.ts';
import { UIArea } from '../../src/kaw/ui/core/UIArea.ts';
import { platform } from './platform.ts';

/** Ids of the controls whose renderers have run. */
export const rendered: string[] = [];

const metadata = {
  library: 'test',
  properties: { text: 'string' },
  aggregations: { content: { type: 'kaw.ui.core.Control', singularName: 'content' } },
  associations: {
    ariaLabelledBy: { type: 'kaw.ui.core.Control', multiple: true, singularName: 'ariaLabelledBy' },
  },
};

function renderBox(rm: RendererInterface, control: any): void {
  rendered.push(control.getId());
  rm.openStart('div', control).class('box').openEnd();
  if (control.getText()) {
    rm.text(control.getText());
  }
  for (const child of control.getContent()) {
    rm.renderControl(child);
  }
  rm.close('div');
}

/** A text and children in a "div". */
export class Box extends Control {
  static {
    declareClass(this, 'test.Box', { metadata, renderer: { apiVersion: 2, render: renderBox } });
  }
}

/** The same, with output that depends on itself alone. */
export class PureBox extends Control {
  static {
    declareClass(this, 'test.PureBox', {
      metadata,
      renderer: { apiVersion: 4, render: renderBox },
    });
  }
}

/** The same, with a renderer that writes its tags itself. */
export class OldBox extends Control {
  static {
    declareClass(this, 'test.OldBox', {
      metadata,
      renderer: {
        render(rm: RenderManager, control: any) {
          rendered.push(control.getId());
          rm.write('<div');
          rm.writeControlData(control);
          rm.addClass('old').writeClasses();
          rm.addStyle('width', '0').addStyle('height', 0).writeStyles();
          rm.write('>').writeEscaped(control.getText());
          for (const child of control.getContent()) {
            rm.renderControl(child);
          }
          rm.write('</div>');
        },
      },
    });
  }
}

/** A field that can have the focus. */
export class Field extends Control {
  static {
    declareClass(this, 'test.Field', {
      metadata: { library: 'test', properties: { value: 'string' } },
      renderer: {
        apiVersion: 2,
        render(rm: RendererInterface, control: any) {
          rendered.push(control.getId());
          rm.voidStart('input', control).attr('value', control.getValue());
          if (control.getEnabled?.() === false) {
            rm.attr('disabled', 'disabled');
          }
          rm.voidEnd();
        },
      },
    });
  }
}

/** Writes what its text says, perhaps nothing. */
export class Raw extends Control {
  static {
    declareClass(this, 'test.Raw', {
      metadata: { library: 'test', properties: { text: 'string' } },
      renderer: {
        apiVersion: 2,
        render(rm: RendererInterface, control: any) {
          if (control.getText()) {
            rm.openStart('i', control).openEnd().text(control.getText()).close('i');
          }
        },
      },
    });
  }
}

export const create = (ControlClass: any, id: string, settings: object = {}): any =>
  new ControlClass(id, settings);

export const byId = (id: string) => document.getElementById(id)!;

/** Waits until everything that has changed is in the document. */
export const nextRendering = () => platform.flush();

/** Starts a page with one element for controls, "area"; nothing is left of the one before. */
export function startPage(): void {
  UIArea.registry.forEach((area) => {
    area.destroy();
  });
  ElementRegistry.forEach((element) => {
    element.destroy();
  });
  document.body.innerHTML = '<div id="area"></div>';
  rendered.length = 0;
}

/** Puts controls into the page and waits until they are there. */
export async function show(...controls: any[]): Promise<void> {
  for (const control of controls) {
    control.placeAt('area');
  }
  await nextRendering();
  rendered.length = 0;
}
