import Log from '../../base/Log.ts';
import ObjectRegistry from '../base/ObjectRegistry.ts';
import type { UIArea } from './UIArea.ts';

/** All UI areas by their ids, which are those of their root nodes. */
const UIAreaRegistry = ObjectRegistry.create<UIArea>({
  onDuplicate(id) {
    const message = `adding UIArea with duplicate id '${id}'`;
    Log.error(message);
    throw new Error(`Error: ${message}`);
  },
});

export default UIAreaRegistry;
