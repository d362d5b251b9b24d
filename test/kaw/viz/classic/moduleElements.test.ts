/*
 * Checks that modules get elements suited to where they are drawn, and that these are then placed
 * by their bounds. The builder's result is passed on to the positioning, so the keys of both have
 * to match. The same module is built once in a page and once inside a drawing to show the
 * difference.
 */
import { expect, it, vi } from 'vitest';
import modules from '../../../../src/kaw/viz/classic/modules/Manifest.ts';
import NodeSelection from '../../../../src/kaw/viz/classic/svg/NodeSelection.ts';
import dombuilder from '../../../../src/kaw/viz/classic/util/fn/dombuilder.ts';
import domposition from '../../../../src/kaw/viz/classic/util/fn/domposition.ts';
import Logger from '../../../../src/kaw/viz/framework/common/log/Logger.ts';

/**
 * Keys name the elements, ids name the modules. The last one refers to a module nobody registers.
 */
const nodes = {
  drawn: { id: 'svg' },
  page: { id: 'div' },
  plan: { id: 'none' },
  gone: null,
  new: { id: '?' },
};

it('gives each module its element, and places it', () => {
  const error = vi.spyOn(Logger, 'error').mockImplementation(() => {});
  const page = document.querySelector<HTMLElement>('#content')!;
  const bounds = { x: 1, y: 2, width: 30, height: 40 };
  modules.register({ id: 'svg' }, { id: 'div', renderto: 'DIV' }, { id: 'none', renderto: 'NONE' });

  const inPage = dombuilder(NodeSelection.of(page), nodes);
  const drawing = inPage.drawn!.node()!;
  const inDrawing = dombuilder(NodeSelection.of(drawing), { drawn: nodes.drawn });
  // The bounds for "other" have no element and must be skipped without an error.
  domposition({ drawn: bounds, page: bounds, plan: bounds, other: bounds }, inPage);
  domposition({ drawn: bounds }, inDrawing);

  // A module that renders nothing keeps its key, while a null entry and an unknown module leave
  // none.
  expect(Object.keys(inPage)).toEqual(['drawn', 'page', 'plan']);
  const place = 'position: absolute; box-sizing: border-box; left: 1px; top: 2px;';
  expect(page.innerHTML).toBe(
    `<svg class="v-m-drawn" width="30" height="40" style="${place}">` +
      '<g class="v-m-drawn" transform="translate(1, 2)"></g></svg>' +
      `<div class="v-m-page" style="${place} overflow: hidden; width: 30px; height: 40px;"></div>`,
  );
  expect(error).not.toHaveBeenCalled();

  // An HTML element inside a drawing is reported as an error, yet it is created all the same.
  dombuilder(NodeSelection.of(drawing), { page: nodes.page });
  expect(error).toHaveBeenCalledOnce();
  expect(drawing.querySelector('div.v-m-page')).not.toBeNull();
});
