/** The hidden UI area for what lies above or outside the page: popups, texts for screen readers. */
import Localization from '../../base/i18n/Localization.ts';
import containsOrEquals from '../dom/containsOrEquals.ts';
import { UIArea } from './UIArea.ts';
import UIAreaRegistry from './UIAreaRegistry.ts';

const STATIC_UIAREA_ID = 'kaw-ui-static';

const StaticArea = {
  STATIC_UIAREA_ID,

  /** Made on first use. */
  getUIArea(): UIArea {
    const existing = UIAreaRegistry.get(STATIC_UIAREA_ID);
    if (existing) {
      return existing;
    }
    if (document.readyState === 'loading') {
      throw new Error('DOM is not ready yet. Static UIArea cannot be created.');
    }
    const area = UIArea.create(document.getElementById(STATIC_UIAREA_ID) ?? createRoot());
    area.bInitial = false;
    return area;
  },

  getDomRef(): HTMLElement {
    return StaticArea.getUIArea().getRootNode()!;
  },

  contains(node: Node | null | undefined): boolean {
    return containsOrEquals(document.getElementById(STATIC_UIAREA_ID), node);
  },
};

function createRoot(): HTMLElement {
  const root = document.createElement('div');
  root.id = STATIC_UIAREA_ID;
  Object.assign(root.style, { height: '0', width: '0', overflow: 'hidden' });
  const floatWithTexts = () => {
    root.style.float = Localization.getRTL() ? 'right' : 'left';
  };
  floatWithTexts();
  // at the other edge of the page, popups would have no room while they are measured
  Localization.attachChange(floatWithTexts);
  document.body.prepend(root);
  return root;
}

export default StaticArea;
