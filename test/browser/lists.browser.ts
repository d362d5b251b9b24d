/** Lists in a page that scrolls, under the pointer and the keys. */
import type { Locator, Page } from 'playwright-core';
import { expect, it } from 'vitest';
import type { Button } from '../../src/kaw/m/Button.ts';
import type { List } from '../../src/kaw/m/List.ts';
import type { NavContainer } from '../../src/kaw/m/NavContainer.ts';
import type { ScrollContainer } from '../../src/kaw/m/ScrollContainer.ts';
import type { JSONModel } from '../../src/kaw/ui/model/json/JSONModel.ts';
import type { ListBinding } from '../../src/kaw/ui/model/ListBinding.ts';
import { boxOf, holdsFocus, useGallery } from './gallery.ts';
import { dataOf, openById, showPage, showView } from './view.ts';

useGallery();

/**
 * Sixty rows, Pump 0 to Pump 59, serve both as the data of the tests and as the base of what they
 * expect. Tests derive changed rows with toSpliced, slice, map or a spread, which leave this array
 * as it is; changing it in place would affect the tests that follow. "Pump 1" is also part of
 * "Pump 10", so texts are looked up with exact: true where that matters.
 */
const ROWS = Array.from({ length: 60 }, (_, index) => ({ name: `Pump ${index}` }));

/**
 * This goes inside a Table whose items are bound. {name} is relative to the row, so the rows need
 * a name in the default model to show anything.
 */
const TABLE = `<columns><Column><Text text="Name" /></Column></columns>
  <items><ColumnListItem><Text text="{name}" /></ColumnListItem></items>`;

/**
 * The smallest OData V4 metadata that the tests below can do with: one set, Pumps, whose key is
 * Name, so two rows of an answer must not share a name. Note is the property that can be edited
 * without touching the key.
 */
const METADATA = `<edmx:Edmx Version="4.0" xmlns:edmx="http://docs.oasis-open.org/odata/ns/edmx"><edmx:DataServices>
  <Schema Namespace="works" xmlns="http://docs.oasis-open.org/odata/ns/edm">
    <EntityType Name="Pump"><Key><PropertyRef Name="Name"/></Key><Property Name="Name" Type="Edm.String"/>
      <Property Name="Note" Type="Edm.String"/></EntityType>
    <EntityContainer Name="All"><EntitySet Name="Pumps" EntityType="works.Pump"/></EntityContainer>
  </Schema></edmx:DataServices></edmx:Edmx>`;

/**
 * Filters the binding directly, with no search field involved. The callback runs in the page and
 * can't see variables of the test, so the text goes in as an argument. Searching for "1" leaves 15
 * of the 60 rows: 1, 10 to 19, 21, 31, 41 and 51.
 */
async function search(page: Page, text: string): Promise<void> {
  await page.evaluate((value) => {
    const Filter = kaw.ui.requireSync('kaw/ui/model/Filter');
    const list = kaw.ui.requireSync('kaw/ui/core/Element').getElementById<List>('view--list')!;
    (list.getBinding('items') as ListBinding).filter(new Filter('name', 'Contains', value));
  }, text);
}

// With growing, the threshold of 50 keeps the last ten rows back at first; without it all 60 are
// there. Both have to end at the same place.
it.each(['true', 'false'])('begins at its top after a search, growing: %s', async (growing) => {
  const page = await showPage();
  const scroller = page.locator('#view--page');
  await showView(
    page,
    `<ScrollContainer id="page" height="300px" vertical="true">
      <Text text="A page" />
      <Table id="list" growing="${growing}" growingThreshold="50" items="{/rows}">${TABLE}</Table>
    </ScrollContainer>`,
    { rows: ROWS },
  );
  // Wheel events go to what lies under the pointer, so it has to be over the scroller first.
  await scroller.hover();
  await page.mouse.wheel(0, 900);
  // A wheel turn scrolls some time after the call returns, hence the poll. Reaching exactly 900
  // also proves that the content is long enough for the test to mean something.
  await expect.poll(() => scroller.evaluate(({ scrollTop }) => scrollTop)).toBe(900);

  await search(page, '1');
  // Pump 0 has no 1 in its name, so its disappearance shows that the filtered rows have been
  // rendered. Measuring earlier would find the old ones.
  await page.getByText('Pump 0', { exact: true }).waitFor({ state: 'detached' });
  const first = await boxOf(page.getByText('Pump 1', { exact: true }));
  const view = await boxOf(scroller);
  // Both comparisons are strict, so the first match has to be wholly in view, neither cut at the
  // top nor below the lower edge.
  expect(first.top).toBeGreaterThan(view.top);
  expect(first.bottom).toBeLessThan(view.bottom);
});

// The settings decide how the list updates. With a threshold of 42, Pump 40 is at index 40 of a
// page that ends at 41; two entries added above move it to 42, just past that page, so the list
// has to show more than one page to keep the row.
it.each([
  ['take entries away above, growing', 'growing="true" growingThreshold="60" items="{/rows}"'],
  ['add entries above', 'items="{/rows}"'],
  ['add entries above, in groups', `items="{path: '/rows', sorter: {path: 'kind', group: true}}"`],
  [
    'add entries above, at the end of a page',
    'growing="true" growingThreshold="42" items="{/rows}"',
  ],
])('leaves its reader at the same row when others %s', async (change, settings) => {
  // The second column asks for a screen of 5000 pixels, so it moves into a pop-in and an entry
  // takes up more than a single table row. Its text ends in "!" to keep the exact search for a
  // name from finding it as well.
  const page = await showPage();
  const columns = `<columns><Column><Text text="Name" /></Column>
    <Column demandPopin="true" minScreenWidth="5000px"><Text text="Note" /></Column></columns>`;
  // Pump 40 is in group B. The added fans are of kind A, so with grouping they join the first
  // group and still land above the row that is watched.
  const rows = ROWS.map((row, index) => ({ ...row, kind: index < 20 ? 'A' : 'B' }));
  await showView(
    page,
    `<ScrollContainer height="300px" vertical="true"><Table id="list" ${settings}>
      ${columns}<ColumnListItem><Text text="{name}" /><Text text="{name}!" /></ColumnListItem>
    </Table></ScrollContainer>`,
    { rows },
  );
  const row = page.getByText('Pump 40', { exact: true });
  // In the centre the row is far from both edges, so that a shift in either direction can be
  // measured.
  await row.evaluate((element) => element.scrollIntoView({ block: 'center' }));
  const { top } = await boxOf(row);
  // The title of the case also selects what happens, so a case that adds entries must have a title
  // that starts with "add".
  const isAdding = change.startsWith('add');
  const added = ['Fan 1', 'Fan 2'].map((name) => ({ name, kind: 'A' }));
  await page.evaluate(
    (data) => {
      const model = kaw.ui.requireSync('kaw/ui/core/Element').getElementById('view')!.getModel()!;
      (model as JSONModel).setData({ rows: data });
    },
    isAdding ? [...added, ...rows] : rows.slice(2),
  );
  // The changed entries lie above the visible part, so being attached or detached is what counts,
  // not being visible. For a removal, slice(2) drops Pump 0 and Pump 1, and the second of them is
  // awaited.
  await page
    .getByText(isAdding ? 'Fan 1' : 'Pump 1', { exact: true })
    .waitFor({ state: isAdding ? 'attached' : 'detached' });
  // The tolerance of 5 pixels allows for rounding but is far less than the two entries by which
  // the row would move if the scroll position were not adapted.
  expect(Math.abs((await boxOf(row)).top - top)).toBeLessThan(5);
});

// The second value is the expected scroll position. With rows 44 pixels high, 900 falls into the
// row at index 20, which spans 880 to 924. When that one goes to the end, the rows after it move
// up by 44, and so must the position: 856.
it.each([
  ['leaves its reader at the others when the first row in view goes to the end', 900 - 44, 'sort'],
  ['begins at its top with what a service has found', 0, 'search'],
  ['begins at its top when the page leads there with the next record', 0, 'next'],
])('%s', async (_what, place, change) => {
  const page = await showPage();
  await showView(
    page,
    `<ScrollContainer id="page" height="300px" vertical="true"><List id="list" items="{/rows}">
      <StandardListItem title="{name}" description="{note}" /></List></ScrollContainer>`,
    { rows: ROWS },
  );
  const scroller = page.locator('#view--page');
  await scroller.hover();
  await page.mouse.wheel(0, 900);
  await expect.poll(() => scroller.evaluate(({ scrollTop }) => scrollTop)).toBe(900);

  // The keys must match the third values of the cases. "sort" moves the row at index 20, the one
  // cut by the upper edge, to the end; "search" drops the first ten; "next" keeps all names and
  // adds a description, as if another record had been bound.
  const rows = {
    sort: [...ROWS.toSpliced(20, 1), ROWS[20]],
    search: ROWS.slice(10),
    next: ROWS.map((row) => ({ ...row, note: 'Leaks' })),
  }[change];
  await page.evaluate(
    ([data, kind]) => {
      const { getElementById } = kaw.ui.requireSync('kaw/ui/core/Element');
      const list = getElementById<List>('view--list')!;
      // The new data comes first in all three cases. What follows in the same turn tells a new
      // result from a mere change: the list must not restore the old place once its rows are
      // rendered.
      (list.getModel() as JSONModel).setData({ rows: data });
      if (kind === 'search') {
        // An empty filter leaves all the data in but still goes through the filter call of the
        // binding, as a search does whose service has already picked the rows.
        (list.getBinding('items') as ListBinding).filter([]);
      } else if (kind === 'next') {
        // The page scrolls up itself after the data was set and before the rows follow, so a list
        // that restored its earlier place would undo this.
        getElementById<ScrollContainer>('view--page')!.scrollTo(0, 0);
      }
    },
    [rows, change] as const,
  );
  // the rows follow in a later turn, and their place with them
  await page.waitForTimeout(100);
  // This reads the position once, after the wait. A poll would be satisfied by a 0 that is seen
  // before the list has updated, and would miss a later jump.
  expect(await scroller.evaluate(({ scrollTop }) => scrollTop)).toBe(place);
});

it.each(['true', 'false'])(
  'leaves a button under the pointer of who presses it twice, growing: %s',
  async (growing) => {
    const page = await showPage();
    await showView(
      page,
      `<ScrollContainer id="page" height="300px" vertical="true"><VBox height="200px" />
        <List id="list" mode="Delete" growing="${growing}" growingThreshold="60" items="{/rows}">
          <headerToolbar><Toolbar><Button id="add" text="Add" /></Toolbar></headerToolbar>
          <StandardListItem title="{name}" /></List></ScrollContainer>`,
      { rows: ROWS },
    );
    // The page handles the two events as an application would: Add puts a new row in front, Delete
    // takes out the row of the pressed entry. Both change the height above or at the pointer.
    await page.evaluate(() => {
      const { getElementById } = kaw.ui.requireSync('kaw/ui/core/Element');
      const list = getElementById<List>('view--list')!;
      const model = list.getModel() as JSONModel;
      // Reads the present rows at each press and sets a new array, so the second press builds on
      // the result of the first.
      const change = (follow: (rows: object[]) => object[]) =>
        model.setProperty('/rows', follow(model.getProperty('/rows')));
      getElementById<Button>('view--add')!.attachPress(() =>
        change((rows) => [{ name: 'New' }, ...rows]),
      );
      list.attachDelete((event) => {
        // The object of the binding context is the one in the model's array, so it can be compared
        // by identity. Comparing names would not do for added rows, which are all called New.
        const gone = event.getParameter('listItem').getBindingContext()!.getObject();
        change((rows) => rows.filter((row) => row !== gone));
      });
    });
    const pressTwice = async (button: Locator) => {
      // The place is measured once and pressed twice with the bare mouse. A click through the
      // locator would look for the button anew and scroll to it, which would hide a button that
      // has moved away.
      const { x, y } = await boxOf(button);
      for (let count = 0; count < 2; count++) {
        await page.mouse.click(x + 15, y + 20);
        // sooner, the next one would count as half of a double click
        await page.waitForTimeout(500);
      }
    };

    const scroller = page.locator('#view--page');
    // The box above the list is 200 pixels high, so at 100 the toolbar is in view with room above
    // it. The row that Add inserts below must not push the button from under the pointer.
    await scroller.evaluate((element) => element.scrollTo(0, 100));
    await pressTwice(page.locator('#view--add'));
    const row = page.locator('li', { hasText: 'Pump 10' });
    // This aligns the row with the upper edge; the further 10 pixels then cut it, so that deleting
    // it takes away an entry that is partly out of view.
    await row.evaluate((element) => element.scrollIntoView());
    // now it is the first one in view, and cut
    await scroller.evaluate((element) => element.scrollBy(0, 10));
    // The first press deletes Pump 10. The rows below have to move up so that the button of Pump
    // 11 is at the same point for the second press.
    await pressTwice(row.getByRole('button'));

    const added = ['New', 'New'].map((name) => ({ name }));
    // Two presses on Add give two new rows, and two on Delete take Pump 10 and Pump 11. Had a
    // press missed its button or hit another row, these lists would differ.
    expect(await dataOf(page)).toEqual({ rows: [...added, ...ROWS.toSpliced(10, 2)] });
  },
);

// What stands beside the list must not mislead it about its place: fixed and sticky elements stay
// put while the rows move, and the floated link is out of view once the page has scrolled.
it.each([
  ['a button that stays in view', 'position: fixed; right: 0; top: 200px'],
  ['icons that stay in view', 'position: sticky; top: 0; float: left'],
  ['a link that has left the view', 'float: left'],
])('leaves its reader at the same row beside %s', async (_what, style) => {
  const page = await showPage();
  await showView(
    page,
    `<ScrollContainer height="300px" vertical="true"><VBox id="box" renderType="Bare">
      <List items="{/rows}"><StandardListItem title="{name}" /></List></VBox></ScrollContainer>`,
    { rows: ROWS },
  );
  // The margin makes room on both sides, and the element is put into the DOM by hand, next to the
  // box and not inside it, so no control knows of it.
  await page.locator('#view--box').evaluate((box, css) => {
    box.style.margin = '0 4rem';
    const neighbour = document.createElement('a');
    neighbour.textContent = 'Top';
    neighbour.style.cssText = css;
    box.before(neighbour);
  }, style);
  const row = page.getByText('Pump 40', { exact: true });
  await row.evaluate((element) => element.scrollIntoView({ block: 'center' }));
  const { top } = await boxOf(row);
  await page.evaluate(
    (rows) => {
      const model = kaw.ui.requireSync('kaw/ui/core/Element').getElementById('view')!.getModel()!;
      (model as JSONModel).setData({ rows });
    },
    [{ name: 'Fan' }, ...ROWS],
  );
  await page.getByText('Fan', { exact: true }).waitFor({ state: 'attached' });
  // A precision of -1 means a difference of less than 5 pixels, half of ten. One row that was
  // added above would move the text by more than that if the position stayed.
  expect((await boxOf(row)).top).toBeCloseTo(top, -1);
});

// Two lists share one scroller. A press takes a row out of the left one and puts it on top of the
// right one, so they would ask for opposite corrections. The list under the pointer has to win.
it('leaves the rows under the pointer of who takes them to the list beside', async () => {
  const page = await showPage();
  await showView(
    page,
    `<ScrollContainer id="page" height="300px" vertical="true"><HBox renderType="Bare">
      <VBox width="50%"><List id="list" items="{/rows}"><StandardListItem type="Active" title="{name}" /></List></VBox>
      <VBox width="50%"><List items="{/taken}"><StandardListItem title="{name}" /></List></VBox>
    </HBox></ScrollContainer>`,
    { rows: ROWS, taken: ROWS.map(({ name }) => ({ name: `Old ${name}` })) },
  );
  // Both arrays change in one setData, so the two lists update from the same change. The row is
  // found by identity, as it is the object in the model.
  await page.evaluate(() => {
    const list = kaw.ui.requireSync('kaw/ui/core/Element').getElementById<List>('view--list')!;
    const model = list.getModel() as JSONModel;
    list.attachItemPress((event) => {
      const row = event.getParameter('listItem').getBindingContext()!.getObject();
      const { rows, taken } = model.getData() as Record<'rows' | 'taken', unknown[]>;
      model.setData({ rows: rows.filter((other) => other !== row), taken: [row, ...taken] });
    });
  });
  const row = page.getByText('Pump 20', { exact: true });
  await row.evaluate((element) => element.scrollIntoView({ block: 'center' }));
  // Measured once, so the second press hits whatever is there by then. That should be Pump 21,
  // which has moved up to the place of Pump 20.
  const { x, y } = await boxOf(row);
  for (let count = 0; count < 2; count++) {
    await page.mouse.click(x + 5, y + 5);
    await page.waitForTimeout(500);
  }
  // This looks at the left rows and ignores the others, but an array still has to match in length,
  // so exactly Pump 20 and Pump 21 may be gone.
  expect(await dataOf(page)).toMatchObject({ rows: ROWS.toSpliced(20, 2) });
});

it('shows the opened row to who comes back when others have added many before it', async () => {
  const page = await showPage();
  await showView(
    page,
    `<NavContainer id="pages" height="400px"><Page><List growing="true" growingThreshold="60"
      items="{/rows}"><StandardListItem type="Active" title="{name}" /></List></Page><Page id="next" title="Details" />
    </NavContainer>`,
    { rows: ROWS },
  );
  // The click puts the focus into the row before the page changes, and this is the row the list
  // has to remember. After twenty fans come in front, it moves from index 10 to 30, still within
  // the threshold of 60.
  const row = page.getByText('Pump 10', { exact: true });
  await row.click();
  await page.evaluate(() => {
    const { getElementById } = kaw.ui.requireSync('kaw/ui/core/Element');
    getElementById<NavContainer>('view--pages')!.to('view--next');
  });
  // The data may change only once the first page is out of sight; a visible list could adapt its
  // place in another way.
  await row.waitFor({ state: 'hidden' });
  await page.evaluate(() => {
    const { getElementById } = kaw.ui.requireSync('kaw/ui/core/Element');
    const pages = getElementById<NavContainer>('view--pages')!;
    const model = pages.getModel() as JSONModel;
    const added = Array.from({ length: 20 }, (_, index) => ({ name: `Fan ${index}` }));
    model.setProperty('/rows', [...added, ...model.getProperty('/rows')]);
    // The delay gives the list time to take in the new rows while it is still hidden, so coming
    // back is what has to bring the row into view.
    setTimeout(() => pages.back(), 100);
  });
  // The focus returns after the transition, hence the poll. It has to be on the list item that
  // holds the text, not merely on the list.
  await expect.poll(() => holdsFocus(page.locator('li', { has: row }))).toBe(true);
  // The added rows push the opened one down, so the lower edge is the one it would end up beyond.
  expect((await boxOf(row)).bottom).toBeLessThan(
    (await boxOf(page.locator('#view--pages'))).bottom,
  );
});

it('breaks the name of a file before the state at its end', async () => {
  const page = await showPage();
  await showView(
    page,
    `<List width="300px"><StandardListItem title="IMG_20260103_142233_roof_north_side.jpg"
      info="Waiting for approval" wrapping="true" /></List>`,
    {},
  );
  // The file name has no space at which a line could break. If it didn't break inside the word,
  // its box would run under the state on the right, and title.right would exceed state.left.
  const [title, state] = await Promise.all(
    ['IMG_', 'Waiting'].map((text) => boxOf(page.getByText(text))),
  );
  expect(title.right).toBeLessThanOrEqual(state.left);
});

it('selects rows by a press with Shift, and not their texts', async () => {
  const page = await showPage();
  await showView(page, `<Table mode="MultiSelect" items="{/rows}">${TABLE}</Table>`, {
    rows: ROWS,
  });
  const boxes = page.getByRole('row').getByRole('checkbox');
  // A press and a second one with Shift select the range between them, both ends included: 2, 3, 4
  // and 5 make the four that are checked below.
  await boxes.nth(2).click();
  await boxes.nth(5).click({ modifiers: ['Shift'] });
  await expect.poll(() => page.getByRole('checkbox', { checked: true }).count()).toBe(4);
  // By default a browser extends the text selection up to a press with Shift, so without a
  // countermeasure this would hold the texts of the rows in between.
  expect(await page.evaluate(() => String(getSelection()))).toBe('');
});

it.each(['before', 'after'])(
  'drags a row, and marks a text, %s the focus has been in the table',
  async (time) => {
    const page = await showPage();
    // The same movement of the mouse has to mark text in a table without drag and drop, and drag
    // the row in a table with it.
    const settings = {
      text: '',
      rows: `<dragDropConfig><dnd:DragInfo sourceAggregation="items" />
        <dnd:DropInfo targetAggregation="items" /></dragDropConfig>`,
    };
    for (const [kind, config] of Object.entries(settings)) {
      await showView(
        page,
        `<Table xmlns:dnd="kaw.ui.core.dnd" items="{/rows}">${config}${TABLE}</Table>`,
        { rows: ROWS },
      );
      // Index 0 is the row of the column header, so this is the first row with data. Focus in the
      // table may change how its rows react to the mouse, and so both times are tested.
      if (time === 'after') {
        await page.getByRole('row').nth(1).focus();
      }
      // The promise settles when a drag starts, so it can't be awaited here. The listener has to
      // be in place before the mouse moves, or the event would be missed.
      const drags = page.evaluate(
        () => new Promise((resolve) => document.addEventListener('dragstart', () => resolve(true))),
      );
      // The movement starts 2 pixels into the text and goes on to 40, in steps, since a browser
      // takes a press for a drag only after some movement. The start may fall behind half of the
      // P, which is why "ump" is enough below.
      const { left, top } = await boxOf(page.getByText('Pump 3', { exact: true }));
      await page.mouse.move(left + 2, top + 8);
      await page.mouse.down();
      await page.mouse.move(left + 40, top + 9, { steps: 4 });
      if (kind === 'rows') {
        expect(await drags).toBe(true);
      } else {
        expect(await page.evaluate(() => String(getSelection()))).toContain('ump');
      }
      await page.mouse.up();
    }
  },
);

it('takes the press that leaves a field, for which its list has waited to become busy', async () => {
  const page = await showPage();
  const row = '<HBox><Input value="{name}" /><ToggleButton text="Done" /></HBox>';
  await showView(
    page,
    `<List id="list" busyIndicatorDelay="0" items="{/rows}"><CustomListItem>${row}</CustomListItem></List>`,
    { rows: ROWS.slice(0, 1) },
  );
  const button = page.getByRole('button', { name: 'Done' });
  // The focus has to be in the field first, so that the press on the button is what leaves it.
  await page.getByRole('textbox').click();
  await page.evaluate(() => {
    const list = kaw.ui.requireSync('kaw/ui/core/Element').getElementById<List>('view--list')!;
    // Announces a request without making one, and nothing ever reports its end. The list therefore
    // stays in the state of waiting for data, with an indicator delay of 0.
    (list.getBinding('items') as ListBinding).fireDataRequested();
  });
  await button.hover();
  // Down and up are separate because a click reaches the button only if both happen on it. A busy
  // layer that came up between them, when the focus leaves the field, would swallow the press.
  await page.mouse.down();
  // meanwhile the list looks again whether it is still in use
  await page.waitForTimeout(700);
  await page.mouse.up();
  await expect.poll(() => button.getAttribute('aria-pressed')).toBe('true');
  // The list has only put off being busy: once the press is through, it has to show it after all.
  await page.locator('#view--list [aria-busy="true"]').waitFor();
});

it('takes the keys of who goes on through a row while its list waits for data', async () => {
  const page = await showPage();
  const row = '<HBox><CheckBox selected="{isDone}" /><Input value="{name}" /></HBox>';
  await showView(
    page,
    `<List id="list" busyIndicatorDelay="0" items="{/rows}"><CustomListItem>${row}</CustomListItem></List>`,
    { rows: [{ name: '' }] },
  );
  await page.getByRole('checkbox').focus();
  await page.evaluate(() => {
    const list = kaw.ui.requireSync('kaw/ui/core/Element').getElementById<List>('view--list')!;
    // No answer follows, so the list is waiting during all the keys below. If it blocked its
    // content at once, the focus and the keys would be lost.
    (list.getBinding('items') as ListBinding).fireDataRequested();
  });
  // Space checks the box, Tab goes to the field and Enter commits the text. Both values reach the
  // model through their bindings, and isDone doesn't exist there before.
  await page.keyboard.press('Space');
  await page.keyboard.press('Tab');
  await page.keyboard.type('Pump');
  await page.keyboard.press('Enter');
  expect(await dataOf(page)).toEqual({ rows: [{ name: 'Pump', isDone: true }] });
});

it('marks a text and moves a slider in a row, and drags only the row itself', async () => {
  const page = await showPage();
  await showView(
    page,
    `<List xmlns:dnd="kaw.ui.core.dnd">
      <dragDropConfig><dnd:DragInfo sourceAggregation="items" /></dragDropConfig>
      <CustomListItem><VBox>
        <Text text="A pump" /><Input id="name" value="A long name" />
        <Slider id="level" value="{/level}" width="200px" />
      </VBox></CustomListItem>
    </List>`,
    { level: 0 },
  );
  // Leaves a visible trace in the page for a drag that starts. The text stays once it is there, so
  // the movement that should drag has to come last.
  await page.evaluate(() =>
    document.addEventListener('dragstart', () => document.body.append('dragged')),
  );
  const dragged = page.getByText('dragged');
  // Moves along the middle of an element from 12 to 100 pixels behind its left edge, the same way
  // for the field, the slider and the text, so that the outcome depends on the place alone.
  const dragFrom = async (place: Locator) => {
    const { left, top, height } = await boxOf(place);
    await page.mouse.move(left + 12, top + height / 2);
    await page.mouse.down();
    await page.mouse.move(left + 100, top + height / 2, { steps: 5 });
    await page.mouse.up();
  };

  const field = page.locator('#view--name-inner');
  await dragFrom(field);
  // The selection inside an input isn't part of the document's selection, so it is read from the
  // element itself.
  const marked = await field.evaluate(
    ({ selectionStart, selectionEnd }: HTMLInputElement) => selectionEnd! - selectionStart!,
  );
  expect(marked).toBeGreaterThan(5);
  await dragFrom(page.locator('#view--level'));
  // The pointer lets go 100 pixels into a slider that is 200 wide, about half way. A value that
  // stayed at 0 would mean that the row had taken the movement.
  expect(((await dataOf(page)) as { level: number }).level).toBeGreaterThan(30);
  expect(await dragged.count()).toBe(0);
  await dragFrom(page.getByText('A pump'));
  await dragged.waitFor();
});

it('takes a row that is dropped on the pop-in of another', async () => {
  const page = await showPage();
  await showView(
    page,
    `<Table id="list" xmlns:dnd="kaw.ui.core.dnd" items="{/rows}">
      <dragDropConfig>
        <dnd:DragInfo sourceAggregation="items" />
        <dnd:DropInfo targetAggregation="items" dropPosition="Between" />
      </dragDropConfig>
      <columns><Column /><Column demandPopin="true" minScreenWidth="2000px" /></columns>
      <ColumnListItem><Text text="{name}" /><Text text="In {name}" /></ColumnListItem>
    </Table>`,
    { rows: ROWS.slice(0, 3) },
  );
  // Listens before the drag and is awaited after it. Index 1 is the DropInfo, the second entry of
  // the configuration above.
  const dropped = page.evaluate(
    () =>
      new Promise((resolve) => {
        const list: any = kaw.ui.requireSync('kaw/ui/core/Element').getElementById('view--list');
        list.getDragDropConfig()[1].attachDrop((event: any) => {
          const { droppedControl, dropPosition } = event.getParameters();
          resolve([droppedControl.getBindingContextPath(), dropPosition]);
        });
      }),
  );
  // The text "In Pump 2" appears just in the pop-in, which is a table row of its own below the row
  // of the entry. The drop has to be traced back from there.
  await page.getByText('Pump 0', { exact: true }).dragTo(page.getByText('In Pump 2'));
  // The pop-in lies in the lower part of its entry, so dropping there means after Pump 2, and the
  // path is that of the entry that owns the pop-in.
  expect(await dropped).toEqual(['/rows/2', 'After']);
});

it('takes an entry from another list while it has none of its own', async () => {
  const page = await showPage();
  // Both lists use the group name "tasks" for dragging and for dropping, which lets an entry go
  // from one to the other.
  const list = (id: string, entries: string) =>
    `<List id="${id}" headerText="${id}"><dragDropConfig>
      <dnd:DragInfo groupName="tasks" sourceAggregation="items" />
      <dnd:DropInfo groupName="tasks" targetAggregation="items" dropPosition="Between" />
    </dragDropConfig>${entries}</List>`;
  await showView(
    page,
    `<VBox xmlns:dnd="kaw.ui.core.dnd">
      ${list('Open', '<StandardListItem title="Call" />')}${list('Done', '')}
    </VBox>`,
    {},
  );
  await page.evaluate(() => {
    const Element = kaw.ui.requireSync('kaw/ui/core/Element');
    for (const id of ['Open', 'Done']) {
      const target: any = Element.getElementById(`view--${id}`);
      target.getDragDropConfig()[1].attachDrop((event: any) => {
        const { draggedControl, dropPosition } = event.getParameters();
        // The drop handler moves the entry itself and writes the reported position into its info
        // text, where the test can read it later.
        target.addItem(draggedControl.setInfo(dropPosition));
      });
    }
  });

  // The order matters: Done is empty at first, and taking the entry there empties Open. So the
  // target has no entries either time.
  for (const id of ['Done', 'Open']) {
    await page.getByText('Call', { exact: true }).dragTo(page.locator(`#view--${id}`));
    const entry = page.locator(`#view--${id}`).getByRole('listitem').filter({ hasText: 'Call' });
    // With no entry to be before or after, the position is "On", although the DropInfo asks for
    // "Between".
    await expect.poll(() => entry.textContent()).toContain('On');
  }
});

// Two further columns give the pop-in a field and a text or a field of several lines. The last
// value says whether the height of that pop-in can be calculated or has to be measured.
it.each([
  ['a field and a text', '<Input value="{name}" /><Text text="{name}" />', true],
  ['a field of several lines', '<TextArea value="{name}" rows="4" /><Text text="{name}" />', false],
])('is as long from the start as when all of its rows have been in view: %s', async (...row) => {
  const [, popins, isReckoned] = row;
  const page = await showPage();
  await showView(
    page,
    `<ScrollContainer id="page" height="300px" vertical="true">
      <Table items="{/rows}">
        <columns>
          <Column /><Column />
          <Column demandPopin="true" minScreenWidth="2000px"><Text text="Name" /></Column>
          <Column demandPopin="true" minScreenWidth="2000px" popinDisplay="Inline"><Text text="Kind" /></Column>
        </columns>
        <items>
          <ColumnListItem><Text text="{name}" /><Input value="{name}" />${popins}</ColumnListItem>
        </items>
      </Table>
    </ScrollContainer>`,
    { rows: ROWS },
  );
  const scroller = page.locator('#view--page');
  const height = () => scroller.evaluate(({ scrollHeight }) => scrollHeight);
  const last = page.getByRole('textbox').last();
  // The last field has a height once the table is rendered and laid out; the length of the page
  // would mean nothing before.
  await expect.poll(() => boxOf(last).then(({ height }) => height)).toBeGreaterThan(0);

  const initial = await height();
  // Steps of 200 in a window of 300 pixels overlap, so each row comes into view once. The two
  // frames after each step let the browser lay out what has just appeared.
  await scroller.evaluate(async (element) => {
    const frame = () => new Promise(requestAnimationFrame);
    for (let top = 0; top < element.scrollHeight; top += 200) {
      element.scrollTop = top;
      await frame().then(frame);
    }
  });
  // If the size assumed for rows out of view differed from their real one, the page would have
  // changed its length on the way, and the scroll bar would have jumped.
  expect(await height()).toBe(initial);
  // a height that has to be measured first has the browser lay out the whole table again
  expect(await page.locator('.kawMListTblSubCnt').last().getAttribute('style')).toMatch(
    isReckoned ? /calc/ : /auto [\d.]+px/,
  );
  // Filling scrolls the last field into view. With wrong heights above it, it could end up below
  // the lower edge.
  await last.fill('Here');
  expect((await boxOf(last)).bottom).toBeLessThanOrEqual((await boxOf(scroller)).bottom);
});

it('shows each value in a pop-in, also those that were merged in a wider window', async () => {
  const page = await showPage();
  await showView(
    page,
    `<Table items="{/rows}" contextualWidth="Auto">
      <columns>
        <Column><Text text="Name" /></Column>
        <Column mergeDuplicates="true" minScreenWidth="600px" demandPopin="true"><Text text="Kind" /></Column>
      </columns>
      <ColumnListItem><Text text="{name}" /><Text text="{kind}" /></ColumnListItem>
    </Table>`,
    { rows: [1, 2].map((number) => ({ name: `Pump ${number}`, kind: 'Small' })) },
  );
  // Reads the opacity, as a merged value stays in the page and is merely made transparent. The
  // array follows the order of the rows.
  const seen = () =>
    page
      .getByText('Small', { exact: true })
      .evaluateAll((all) => all.map((text) => getComputedStyle(text).opacity));
  // Both rows are of the same kind, so the second value is merged into the first. At a width of
  // 400, below the 600 that the column asks for, it moves into the pop-in, where a missing value
  // could not be told from its neighbour.
  await expect.poll(seen).toEqual(['1', '0']);
  await page.setViewportSize({ width: 400, height: 600 });
  await expect.poll(seen).toEqual(['1', '1']);
});

it('marks one row of a table with its pop-in, and no other row', async () => {
  const page = await showPage();
  // The backslash keeps the dollar sign for the binding expression; without it, the template
  // string would insert a variable of the test.
  await showView(
    page,
    `<Table items="{/rows}">
      <columns><Column /><Column demandPopin="true" minScreenWidth="2000px" /></columns>
      <ColumnListItem highlight="{mark}" navigated="{= \${mark} === 'Error' }">
        <Text text="Pump" /><Text text="Small" />
      </ColumnListItem>
    </Table>`,
    { rows: ['None', 'Error', 'None'].map((mark) => ({ mark })) },
  );
  // Gives the upper and lower edge of each element, rounded so that fractions of a pixel make no
  // difference.
  const edgesOf = (all: Locator) =>
    all.evaluateAll((elements) =>
      elements.map((element) => {
        const { top, bottom } = element.getBoundingClientRect();
        return [Math.round(top), Math.round(bottom)];
      }),
    );
  // each entry has a row and one for its pop-in
  const marked = (await edgesOf(page.locator('tbody > tr'))).slice(2, 4);
  // Three entries make six table rows, and those at index 2 and 3 belong to the second. The marks
  // must be exactly as many and have the same edges, so a gap or a mark on another row would fail.
  expect(await edgesOf(page.locator('.kawMLIBHighlight'))).toEqual(marked);
  expect(await edgesOf(page.locator('.kawMLIBNavigated'))).toEqual(marked);
});

// The list starts with 20 of its 57 entries. The rows are empty objects, since the title is fixed
// and the number of rows is all that matters.
it('says on paper how many rows are missing, where the user scrolls for more', async () => {
  const page = await showPage();
  const list = `<List growing="true" growingScrollToLoad="true" items="{/rows}">
    <StandardListItem title="Pupil" />
  </List>`;
  await showView(
    page,
    `<ScrollContainer height="300px" vertical="true">${list}</ScrollContainer>`,
    {
      rows: Array.from({ length: 57 }, () => ({})),
    },
  );
  const missing = page.getByText('[ 20 / 57 ]');
  // The note is already in the page but hidden on the screen. Waiting for it to be attached first
  // makes the check for invisibility meaningful, as a missing element counts as invisible too.
  await missing.waitFor({ state: 'attached' });
  expect(await missing.isVisible()).toBe(false);
  await page.emulateMedia({ media: 'print' });
  // Without a state, waitFor waits until the element is visible, which the print styles have to
  // bring about.
  await missing.waitFor();
});

// The third value is the text to look for in the part that sticks: the title in the toolbar of the
// list, or the heading of the column.
it.each([
  ['List', 'HeaderToolbar', 'Pumps', '<StandardListItem title="{name}" />'],
  ['Table', 'ColumnHeaders', 'Name', TABLE],
])(
  'prints a %s that was scrolled without its %s over the rows',
  async (kind, sticky, text, rows) => {
    const page = await showPage();
    await showView(
      page,
      `<${kind} headerText="Pumps" sticky="${sticky}" items="{/rows}">${rows}</${kind}>`,
      { rows: ROWS },
    );
    // Scrolling makes the header stick over rows in the middle. On paper it has to be back in its
    // place, above the very first row.
    await page.getByText('Pump 40', { exact: true }).scrollIntoViewIfNeeded();
    await page.emulateMedia({ media: 'print' });
    const header = await boxOf(page.getByText(text, { exact: true }));
    const first = await boxOf(page.getByText('Pump 0', { exact: true }));
    expect(header.bottom).toBeLessThan(first.top);
  },
);

it('loads more for who was at the end of the list when many rows came in between', async () => {
  const page = await showPage();
  const rows = Array.from({ length: 20 }, (_, number) => ({ number }));
  await showView(
    page,
    `<ScrollContainer id="scroller" height="300px" vertical="true">
      <List growing="true" growingScrollToLoad="true" items="{/rows}">
        <StandardListItem title="Row {number}" />
      </List>
    </ScrollContainer>`,
    { rows },
  );
  const last = page.getByText('Row 19', { exact: true });
  // Turns the wheel and returns how far the scroller still is from its end. The calls are repeated
  // because rows that load make the end move away.
  const turnWheel = async () => {
    await page.mouse.wheel(0, 2000);
    return page
      .locator('#view--scroller')
      .evaluate((box) => box.scrollHeight - box.clientHeight - box.scrollTop);
  };
  await page.getByText('Row 2', { exact: true }).hover();
  // Less than 1 rather than 0, since a scroll position can be fractional. All 20 rows are shown by
  // now, and there is nothing more to load.
  await expect.poll(turnWheel).toBeLessThan(1);

  await page.evaluate(
    (data) => {
      const view = kaw.ui.requireSync('kaw/ui/core/Element').getElementById('view')!;
      // The 101 new rows go in at index 15, so Row 19 moves from 19 to 120, the last of 121. It
      // leaves the page and can come back only by loading.
      (view.getModel() as JSONModel).setProperty('/rows', data);
    },
    // fewer would be shown at once, and leave him at the same rows
    rows.toSpliced(15, 0, ...Array.from({ length: 101 }, (_, index) => ({ number: 100 + index }))),
  );
  await last.waitFor({ state: 'detached' });
  // Each try turns the wheel before it counts, so the test goes on scrolling until the list has
  // loaded up to its last row.
  await expect.poll(() => turnWheel().then(() => last.count())).toBe(1);
});

it('offers the rest of a list when a window that grows leaves nothing to scroll', async () => {
  const page = await showPage();
  const list = `<List growing="true" growingScrollToLoad="true" items="{/rows}">
    <StandardListItem title="{name}" />
  </List>`;
  await showView(
    page,
    `<ScrollContainer height="100vh" vertical="true">${list}</ScrollContainer>`,
    {
      rows: ROWS,
    },
  );
  const more = page.getByRole('button', { name: 'More' });
  // At first the rows overflow the window and scrolling loads more, so there is no button.
  await more.waitFor({ state: 'hidden' });
  // The container is as high as the window, and at 1600 pixels the first 20 rows don't fill it. No
  // scroll event can come any more, so the button is the one way to the rest.
  await page.setViewportSize({ width: 800, height: 1600 });
  await more.click();
  // One press adds a second page of 20, which ends with Pump 39.
  await page.getByText('Pump 39', { exact: true }).waitFor();
});

it('offers the rest of a list whose user scrolls for the rows of another one', async () => {
  const page = await showPage();
  const list = (
    id: string,
  ) => `<List id="${id}" growing="true" growingScrollToLoad="true" items="{/rows}">
    <StandardListItem title="{name}" />
  </List>`;
  await showView(
    page,
    `<ScrollContainer height="300px" vertical="true">${list('parcels')}${list('lockers')}</ScrollContainer>`,
    { rows: ROWS },
  );
  const moreOf = (id: string) =>
    page.locator(`#view--${id}`).getByRole('button', { name: 'More', exact: true });
  // One list of the two takes the scrolling of their common container. Waiting for the button of
  // the other first ensures that the count of 0 below isn't read before rendering.
  await moreOf('parcels').waitFor();
  expect(await moreOf('lockers').count()).toBe(0);

  // the last one that was rendered is scrolled for
  await page.evaluate(() =>
    kaw.ui.requireSync('kaw/ui/core/Element').getElementById<List>('view--parcels')!.invalidate(),
  );
  // Rendering again has made the first list the one that is scrolled for, so the buttons have
  // changed places. Pump 30 belongs to the second page, rows 20 to 39.
  await moreOf('lockers').click();
  await page.locator('#view--lockers').getByText('Pump 30', { exact: true }).waitFor();
  expect(await moreOf('parcels').count()).toBe(0);
});

it('leads by Tab to the field after the row that an amount has taken away', async () => {
  // Builds both the data and what is expected of it: the first two amounts are on shelf A, the
  // others on B. The groups put headers between the rows that Tab has to pass over.
  const rowsOf = (...amounts: number[]) =>
    amounts.map((amount, index) => ({ left: amount, shelf: index < 2 ? 'A' : 'B' }));
  const page = await showPage();
  // The type turns the text of the field into a number, which the filter "greater than 0" and the
  // comparison of the data rely on.
  const left = "{path: 'left', type: 'kaw.ui.model.type.Integer'}";
  await showView(
    page,
    `<Table id="list" items="{path: '/rows', sorter: {path: 'shelf', group: true},
      filters: {path: 'left', operator: 'GT', value1: 0}}">
      <columns><Column /></columns><ColumnListItem><Input value="${left}" /></ColumnListItem>
    </Table>
    <Button text="Save" />`,
    { rows: rowsOf(5, 6, 7, 8) },
  );
  const fields = page.getByRole('textbox');
  // Sets the amount to 0 and refreshes the binding, so that the filter takes the row away. It
  // waits until the focus is on the list itself, since a Tab pressed before that would start from
  // another place.
  const useUp = async (index: number) => {
    const count = await fields.count();
    await fields.nth(index).fill('0');
    await page.keyboard.press('Enter');
    await page.evaluate(() => {
      const list = kaw.ui.requireSync('kaw/ui/core/Element').getElementById<List>('view--list')!;
      (list.getBinding('items') as ListBinding).refresh(true);
    });
    await expect.poll(() => fields.count()).toBe(count - 1);
    await expect.poll(() => holdsFocus(page.locator('#view--list-listUl'))).toBe(true);
    await page.keyboard.press('Tab');
  };
  // Of 5, 6, 7 and 8, the 6 goes. Tab leads to the 7, whose text it selects, so typing 70 replaces
  // it. The row used up stays in the data with 0.
  await useUp(1);
  await page.keyboard.type('70');
  await page.keyboard.press('Enter');
  await expect.poll(() => dataOf(page)).toEqual({ rows: rowsOf(5, 0, 70, 8) });
  // The fields now hold 5, 70 and 8, so index 2 is the last one. With no field after it, Tab has
  // to leave the table for the button.
  await useUp(2);
  await expect.poll(() => holdsFocus(page.getByRole('button', { name: 'Save' }))).toBe(true);
});

it('keeps its place for who goes on by Tab', async () => {
  const page = await showPage();
  await showView(
    page,
    `<ScrollContainer id="scroller" height="300px" vertical="true">
      <List items="{/rows}"><StandardListItem title="{name}" /></List>
    </ScrollContainer>
    <Button text="Save" />`,
    { rows: ROWS },
  );
  await page.getByText('Pump 0', { exact: true }).click();
  await page.keyboard.press('Tab');
  await expect.poll(() => holdsFocus(page.getByRole('button', { name: 'Save' }))).toBe(true);
  // A browser scrolls whatever gets the focus into view, so a stop at the end of the list on the
  // way to the button would have moved this.
  expect(await page.locator('#view--scroller').evaluate((box) => box.scrollTop)).toBe(0);
});

// The percent sign marks where the page goes: straight into the dialog, into a view, or into a
// view within a NavContainer. The list has to find the element that scrolls through each of them.
it.each(['%', '<mvc:View>%</mvc:View>', '<NavContainer><mvc:View>%</mvc:View></NavContainer>'])(
  'loads more rows for who scrolls a page in a dialog: %s',
  async (around) => {
    const page = await showPage();
    const content = `<Page title="Orders">
      <List growing="true" growingScrollToLoad="true" items="{/rows}">
        <StandardListItem title="Order {number}" />
      </List>
    </Page>`;
    await showView(
      page,
      `<Text text="A page" /><Dialog id="dialog">${around.replace('%', content)}</Dialog>`,
      { rows: Array.from({ length: 60 }, (_, number) => ({ number })) },
    );
    await openById(page, 'dialog');
    await page.getByText('Order 3', { exact: true }).hover();
    // the first turn may come before the dialog has its size
    const turn = async () => {
      await page.mouse.wheel(0, 2000);
      return page.getByText('Order 30', { exact: true }).count();
    };
    // Order 30 is beyond the 20 entries shown at first, so it can appear only after scrolling has
    // loaded more.
    await expect.poll(turn).toBe(1);
  },
);

/** A service whose rows come once the function that this answers is called. */
async function serveSlowly(page: Page, value: object[]): Promise<() => void> {
  // The executor of a promise runs at once, so this has become the resolver by the time it is
  // returned. The empty function just satisfies the compiler.
  let answer = () => {};
  const answered = new Promise<void>((resolve) => {
    answer = resolve;
  });
  await page.route('**/slow/**', async (route) => {
    const isMetadata = route.request().url().includes('$metadata');
    // Metadata is answered immediately, other requests wait for the call. After it they all go
    // through without delay, as the promise stays resolved.
    await (isMetadata ? undefined : answered);
    await route.fulfill({
      headers: { 'OData-Version': '4.0' },
      contentType: isMetadata ? 'application/xml' : 'application/json',
      body: isMetadata ? METADATA : JSON.stringify({ value }),
    });
  });
  return answer;
}

it.each(['List', 'Table'])(
  'says in a %s that there is no data once the service has answered',
  async (kind) => {
    const page = await showPage();
    const answer = await serveSlowly(page, []);
    await showView(
      page,
      `<${kind} id="list" items="{slow>/Pumps}">${kind === 'Table' ? TABLE : '<StandardListItem title="{slow>Name}" />'}</${kind}>`,
      {},
    );
    // Set up before the model is, or a fast request could be over before anyone waited for it.
    const asked = page.waitForRequest(/Pumps/);
    await page.evaluate(() => {
      const ODataModel = kaw.ui.requireSync('kaw/ui/model/odata/v4/ODataModel');
      // With the group $direct, requests go out one by one and not in a batch, so the routes can
      // match their addresses and answer with plain JSON.
      const model = new ODataModel({ serviceUrl: '/slow/', groupId: '$direct' });
      kaw.ui.requireSync('kaw/ui/core/Element').getElementById('view')!.setModel(model, 'slow');
    });
    await asked;
    const text = page.getByText('No data');
    // While the request is open the list can't know whether it is empty, and must not claim it.
    // The text has to appear only after the answer.
    await text.waitFor({ state: 'hidden', timeout: 5000 });
    answer();
    await text.waitFor();
  },
);

it('searches a value help for the whole name that is typed while its list is read', async () => {
  const page = await showPage();
  const answer = await serveSlowly(page, [{ Name: 'Arrano' }, { Name: 'Galvara' }]);
  await showView(
    page,
    `<Text text="A page" /><SelectDialog id="help" items="{/Pumps}">
      <StandardListItem title="{Name}" />
    </SelectDialog>`,
    {},
  );
  await page.evaluate(() => {
    const ODataModel = kaw.ui.requireSync('kaw/ui/model/odata/v4/ODataModel');
    const model = new ODataModel({ serviceUrl: '/slow/', groupId: '$direct' });
    kaw.ui.requireSync('kaw/ui/core/Element').getElementById('view')!.setModel(model);
  });
  await openById(page, 'help');
  // The indicator shows that the list is being read, so the typing below really falls into that
  // time.
  await page.getByRole('progressbar').waitFor();

  await page.keyboard.type('Galva');
  answer();
  // The service gives the same two rows whatever is searched for, so Arrano appears even after
  // "Galva" and signals that an answer has been rendered.
  await page.getByText('Arrano', { exact: true }).waitFor();
  await page.keyboard.type('ra');
  // The last two letters are typed after the rows have arrived. They are missing here if the field
  // has lost the focus or its text in the meantime.
  expect(await page.getByRole('searchbox').inputValue()).toBe('Galvara');
});

// In the first case the field holds text that isn't saved yet, in the second the user has merely
// placed the focus in it. Both must survive the loss of the row.
it.each(['Ne', ''])(
  'leaves who is in a row that others have taken out there while the list is read once more: "%s"',
  async (begun) => {
    const page = await showPage();
    // The route reads this array at each request, so changing it changes what the service answers
    // from then on.
    const rows = ['A', 'B'].map((Name) => ({ Name, Note: '' }));
    const saved: unknown[] = [];
    await page.route('**/works/**', async (route) => {
      const request = route.request();
      const isMetadata = request.url().includes('$metadata');
      if (request.method() === 'PATCH') {
        saved.push(request.postDataJSON());
      }
      await route.fulfill({
        status: request.method() === 'PATCH' ? 204 : 200,
        headers: { 'OData-Version': '4.0' },
        contentType: isMetadata ? 'application/xml' : 'application/json',
        body: isMetadata ? METADATA : JSON.stringify({ value: rows }),
      });
    });
    const template = '<CustomListItem><Input value="{Note}" /></CustomListItem>';
    await showView(page, `<List id="list" items="{/Pumps}">${template}</List>`, {});
    await page.evaluate(() => {
      const ODataModel = kaw.ui.requireSync('kaw/ui/model/odata/v4/ODataModel');
      const model = new ODataModel({ serviceUrl: '/works/', groupId: '$direct' });
      kaw.ui.requireSync('kaw/ui/core/Element').getElementById('view')!.setModel(model);
    });
    const refresh = () =>
      page.evaluate(() => {
        const list = kaw.ui.requireSync('kaw/ui/core/Element').getElementById<List>('view--list')!;
        list.getBinding('items')!.refresh();
      });
    const fields = page.locator('#view input');
    await fields.nth(1).click();
    await page.keyboard.type(begun);

    // The service no longer has row B, whose field is in use. Waiting for this response makes sure
    // that the list learns of it before the second reading begins.
    rows.pop();
    const answered = page.waitForResponse(/Pumps/);
    await refresh();
    await answered;
    // The route added last is asked first. It holds the request for 700 milliseconds and then
    // hands it on to the one above.
    await page.route('**/Pumps*', async (route) => {
      await new Promise((resolve) => setTimeout(resolve, 700));
      await route.fallback();
    });
    await refresh();
    // Typing starts at about 600 milliseconds and takes six keys at 60 each, so the delayed answer
    // arrives in the middle of it.
    await page.waitForTimeout(600);
    await page.keyboard.type('w belt', { delay: 60 });
    await page.keyboard.press('Tab');
    // One single change with the whole text: nothing was lost when the answer came in, and nothing
    // was saved in parts.
    await expect.poll(() => saved).toEqual([{ Note: `${begun}w belt` }]);
    // Once the user has left the row there is no reason to keep it, and the list shows what the
    // service has.
    await expect.poll(() => fields.count()).toBe(1);
  },
);
