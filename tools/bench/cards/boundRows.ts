/** A list in the document whose rows all get new values: bound controls, and preact with the same elements. */
import { h, render } from 'preact';
import type { NativeApp } from '../../NativeApp.ts';
import { type Side, timed } from './compare.ts';
import { createArea, toOwn } from './page.ts';
import { expectRows, type Row, rowSource } from './rows.ts';

/** From the change of the model to the end of the rendering. */
export function boundRows(app: NativeApp, length: number): Side {
  // The classes are taken from the app's own window, so that the runtime under test does the work
  // and not a second copy.
  const { requireSync }: typeof kaw.ui = app.platform.window.kaw.ui;
  const List = requireSync('kaw/m/List');
  const StandardListItem = requireSync('kaw/m/StandardListItem');
  const JSONModel = requireSync('kaw/ui/model/json/JSONModel');

  const area = createArea(app);
  const model = new JSONModel();
  const template = new StandardListItem(toOwn(app, { title: '{name}', description: '{value}' }));
  // The limit has to cover the full length, or rows would be cut off and the two sides would do
  // unequal work.
  model.setSizeLimit(length);
  // The list is set up once, outside the timing and with an empty model. The first round therefore
  // creates the rows, and later ones bring new values to a list that is already there.
  new List()
    .bindItems({ path: '/', template, templateShareable: false })
    .setModel(model)
    .placeAt(area);

  const nextRows = rowSource(length);
  return async () => {
    // The data is made before the clock starts, and the result is checked after it has stopped, so
    // neither counts.
    const rows = toOwn(app, nextRows());
    const [time] = await timed(() => {
      model.setData(rows);
      // timed awaits the returned promise, so the rendering counts and not just the change of the
      // model.
      return app.platform.flush();
    });
    expectRows(area.textContent, rows);
    return time;
  };
}

/**
 * The counterpart renders into the same area each round, so preact compares with its former tree.
 * The items have no keys and are matched by position, which keeps the elements and changes their
 * texts.
 */
export function peerRows(app: NativeApp, length: number): Side {
  const area = createArea(app);

  const nextRows = rowSource(length);
  return async () => {
    const rows = nextRows();
    // Creating the virtual nodes counts too, as it is part of every update. Nothing is awaited
    // here because render does its work synchronously.
    const [time] = await timed(() => {
      const items = rows.map((row, index) => h(Item, { row, index, length }));
      render(h('ul', { role: 'list', tabindex: 0 }, items), area);
    });
    expectRows(area.textContent, rows);
    return time;
  };
}

function Item({ row, index, length }: { row: Row; index: number; length: number }) {
  // The ids rest on the position and not on the data, so they stay the same from round to round:
  // index 0 gives row0, row0-title and row0-content.
  const id = `row${index}`;
  // Positions in ARIA count from 1, so index 0 becomes 1 and the last row equals the set's size.
  const place = { 'aria-setsize': length, 'aria-posinset': index + 1 };
  const line = (name: string, text: string | number) =>
    h('div', { class: name }, h('span', { id: `${id}-${name}` }, text));
  const lines = h(
    'div',
    { class: 'lines' },
    line('title', row.name),
    line('description', row.value),
  );

  return h(
    'li',
    { id, class: 'item', role: 'listitem', tabindex: -1, ...place },
    h('div', { id: `${id}-content`, class: 'content' }, lines),
  );
}
