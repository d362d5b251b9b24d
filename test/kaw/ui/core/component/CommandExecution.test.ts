/*
 * Tries out commands that are declared in a manifest and carried out by CommandExecution elements
 * inside a view. Such an element is a dependent of a control and serves that control and what lies
 * within it. Its state is reachable through the model "$cmd", and its shortcut is registered at
 * the control that holds it. The cases move, disable, destroy and clone these parts and compare
 * what the button sees.
 */
import { expect, it, vi } from 'vitest';
import type { Button } from '../../../../../src/kaw/m/Button.ts';
import type { VBox } from '../../../../../src/kaw/m/VBox.ts';
import { CommandExecution } from '../../../../../src/kaw/ui/core/CommandExecution.ts';
import type { Element } from '../../../../../src/kaw/ui/core/Element.ts';
import { Controller } from '../../../../../src/kaw/ui/core/mvc/Controller.ts';
import Shortcut from '../../../../../src/kaw/ui/core/Shortcut.ts';
import { create, createView, defineComponent, logged } from './apps.ts';

const commands = { Save: { shortcut: 'Ctrl+S' }, Print: { shortcut: 'Ctrl+P' } };

/**
 * Save hangs on the outer box and Print on the inner one, so the button inside both has to find
 * commands at two levels.
 */
async function start() {
  const onSave = vi.fn();
  const controller = Object.assign(new Controller(), { onSave });
  const content = `
    <VBox id="outer">
      <dependents><core:CommandExecution id="save" command="Save" execute=".onSave"/></dependents>
      <VBox id="inner">
        <dependents><core:CommandExecution id="print" command="Print" enabled="false"/></dependents>
        <Button id="button" press="cmd:Save" enabled="{$cmd>Save/enabled}" text="{$cmd>Print/enabled}"/>
      </VBox>
    </VBox>`;
  // The component calls this itself, so that the view is created as its own and the commands of
  // its manifest can be found.
  const createContent = () => createView(content, { controller });
  const component = await create(defineComponent({ commands }, { createContent }));
  // The view comes asynchronously; the lookups by id would find nothing before it is there.
  await component.rootControlLoaded();
  const byId = <Kind extends Element>(id: string) => controller.byId<Kind>(id)!;
  return {
    component,
    onSave,
    byId,
    button: byId<Button>('button'),
    save: byId<CommandExecution>('save'),
  };
}

it('lets controls see and trigger the commands of all enclosing controls', async () => {
  const { onSave, button, save } = await start();
  button.firePress();
  // The text is the string "false" because it shows the enabled state of Print, which the view
  // switches off.
  expect([button.getEnabled(), button.getText(), onSave.mock.calls.length]).toEqual([
    true,
    'false',
    1,
  ]);

  save.setEnabled(false);
  // The handler count stays at 1: a disabled command ignores the press, and nothing is logged
  // about it.
  button.firePress();
  expect([button.getEnabled(), onSave.mock.calls.length, logged]).toEqual([false, 1, []]);
});

it('takes its shortcut and its state along, and gives them up', async () => {
  const { byId, button, save } = await start();
  const [outer, inner] = [byId('outer'), byId('inner')];
  const holders = () => [outer, inner].map((control) => Shortcut.isRegistered(control, 'Ctrl+S'));
  expect(holders()).toEqual([true, false]);

  // setEnabled answers the element, so it is disabled and moved in one step. The shortcut goes
  // along even while disabled, and the outer box gives up its binding since it has no command
  // left.
  inner.addDependent(save.setEnabled(false));
  expect([holders(), outer.getObjectBinding('$cmd'), button.getEnabled()]).toEqual([
    [false, true],
    undefined,
    false,
  ]);
  // Other than disabling, hiding the element does release the shortcut.
  save.setVisible(false);
  expect(holders()).toEqual([false, false]);

  save.destroy();
  // Save is gone from the context of the button, while the state of Print in the same context is
  // untouched.
  expect([button.getBindingContext('$cmd')?.getProperty('Save'), button.getText()]).toEqual([
    undefined,
    'false',
  ]);
});

it('keeps the state of a cloned control apart from that of its original', async () => {
  const { component, byId, button } = await start();
  // The clone is made in the scope of the component, so that its elements have an owner through
  // which the declared commands are found.
  const copy = component.runAsOwner(() => byId<VBox>('inner').clone());
  byId<VBox>('outer').addItem(copy);
  // Enabling Print from the copy reaches the element of the copy. A state shared by command name
  // would turn both texts to "true".
  CommandExecution.find(copy, 'Print')?.setEnabled(true);

  expect([button, copy.getItems()[0] as Button].map((each) => each.getText())).toEqual([
    'false',
    'true',
  ]);
});
