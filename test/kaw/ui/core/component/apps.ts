/** Small applications for the tests of components and views, each under a name of its own. */
import { afterEach, beforeEach, vi } from 'vitest';
import Log from '../../../../../src/kaw/base/Log.ts';
import type { ClassInfo } from '../../../../../src/kaw/ui/base/classInfo.ts';
import { Component } from '../../../../../src/kaw/ui/core/Component.ts';
import ComponentRegistry from '../../../../../src/kaw/ui/core/ComponentRegistry.ts';
import type { Json } from '../../../../../src/kaw/ui/core/Manifest.ts';
import type { ViewSettings } from '../../../../../src/kaw/ui/core/mvc/view/types.ts';
import { XMLView } from '../../../../../src/kaw/ui/core/mvc/XMLView.ts';
import { UIComponent } from '../../../../../src/kaw/ui/core/UIComponent.ts';
import { platform } from '../../../../support/platform.ts';

/**
 * Maps the default namespace to kaw.m, so the tests write plain tags such as <Page> or <Button>,
 * while the view tag itself needs the mvc prefix.
 */
export const NAMESPACES =
  'xmlns="kaw.m" xmlns:core="kaw.ui.core" xmlns:mvc="kaw.ui.core.mvc" xmlns:h="http://www.w3.org/1999/xhtml"';

/** The errors and warnings of this test. */
export const logged: string[] = [];

/**
 * Filled by createView and place, and emptied after each test. It asks only for a destroy method,
 * so views and controls of other kinds can share it.
 */
const views: { destroy(): void }[] = [];
/**
 * Runs on from test to test: a repeated name would meet a module that an earlier test has already
 * defined.
 */
let count = 0;

beforeEach(() => {
  // Emptied in place, since the test files hold this very array through their import.
  logged.length = 0;
  platform.network.requests.length = 0;
  for (const level of ['fatal', 'error', 'warning'] as const) {
    vi.spyOn(Log, level).mockImplementation((message) => void logged.push(message));
  }
});

afterEach(() => {
  // The list is complete before the first destroy, so whatever leaves the registry on the way does
  // not disturb the loop.
  for (const object of [...views.splice(0), ...Object.values(ComponentRegistry.all())]) {
    object.destroy();
  }
  // Comes after the destroying, so that messages logged by it still reach the spies.
  vi.restoreAllMocks();
});

export function newName(): string {
  return `apps.a${count++}`;
}

export function defineModule(dottedName: string, value: unknown, suffix = ''): void {
  // Only the name has its dots turned into slashes. The suffix keeps its own: "apps.a0" with
  // ".controller" becomes "apps/a0.controller.js".
  kaw.ui.loader._.defineModuleSync(`${dottedName.replaceAll('.', '/')}${suffix}.js`, value);
}

export function serve(dottedName: string, suffix: string, content: string | object): void {
  const url = kaw.ui.require.toUrl(dottedName.replaceAll('.', '/') + suffix);
  platform.network.answer(url, typeof content === 'string' ? content : JSON.stringify(content));
}

/** Answers the name of a new class whose manifest has that section "kaw.zt5". */
export function defineComponent(
  section: Json = {},
  members: ClassInfo = {},
  Base: typeof Component = UIComponent,
): string {
  const name = newName();
  // The members' metadata is spread last, so a manifest given there replaces this one as a whole,
  // the id included.
  const metadata = {
    manifest: { 'kaw.app': { id: name }, 'kaw.zt5': section },
    ...(members.metadata as object),
  };
  defineModule(`${name}.Component`, Base.extend(`${name}.Component`, { ...members, metadata }));
  return name;
}

export function create(name: string, id?: string): Promise<UIComponent> {
  return Component.create({ name, id, manifest: false }) as Promise<UIComponent>;
}

export function viewText(content: string, attributes = ''): string {
  return `<mvc:View ${NAMESPACES} ${attributes}>${content}</mvc:View>`;
}

export async function createView(content: string, settings: ViewSettings = {}, attributes = '') {
  const view = await XMLView.create({ definition: viewText(content, attributes), ...settings });
  views.push(view);
  return view;
}

/**
 * Registers the control before placing it, so it is destroyed after the test even when placeAt
 * throws.
 */
export function place<Kind extends { placeAt(node: HTMLElement): unknown; destroy(): void }>(
  control: Kind,
): Kind {
  views.push(control);
  control.placeAt(document.body.appendChild(document.createElement('div')));
  return control;
}

/** A promise, and what fulfils it. */
export function later<Value>(): [Promise<Value>, (value: Value) => void] {
  // The empty function only satisfies the compiler. A promise runs its executor at once, so the
  // real resolve is in place before the return.
  let resolve: (value: Value) => void = () => {};
  const promise = new Promise<Value>((done) => {
    resolve = done;
  });
  return [promise, resolve];
}
