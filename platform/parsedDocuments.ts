/**
 * For pseudo-classes such as ":hover", jsdom has the window listen once for each document that is searched by
 * selectors, and so keep it for good. A view or an answer that was only parsed has nothing that could be hovered
 * over: it is searched without, and goes when nobody needs it.
 */
import 'jsdom';
import documentModule from 'jsdom/lib/jsdom/living/nodes/Document-impl.js';

const { prototype } = documentModule.implementation;
const findSelector = prototype._getDOMSelector;
const searched = new WeakSet<object>();

prototype._getDOMSelector = function (): unknown {
  if (this._defaultView || searched.has(this)) {
    return findSelector.call(this);
  }
  searched.add(this);
  const window = this._globalObject;
  window.addEventListener = () => {};
  try {
    return findSelector.call(this);
  } finally {
    // that of all windows shows again
    delete window.addEventListener;
  }
};
