/** Keeps a menu item in step with each action definition of a toolbar, at any depth. */
import type { MenuItem } from '../../../../m/MenuItem.ts';
import { type Change, ManagedObjectWatcher } from '../../../base/ManagedObjectWatcher.ts';
import { Element } from '../../../core/Element.ts';
import { ActionDefinition } from '../../ActionDefinition.ts';
import type { CardMenuAction } from '../../manifest.ts';
import type { ActionsToolbar } from '../ActionsToolbar.ts';
import menuItems from './menuItems.ts';

/**
 * Each change the watcher reports goes to follow, which creates, removes or relabels menu items
 * and then has the toolbar recompute its visibility. Creating an item links it to its definition
 * through the `_menuItem` association. That link is the only way back from a definition to its
 * item, so updating, nesting and removing all depend on it. Every definition that gets an item is
 * observed as well, which is how changes deeper down arrive here.
 */
export class DefinitionItems {
  private readonly toolbar: ActionsToolbar;
  private readonly watcher = new ManagedObjectWatcher((change) => this.follow(change));

  constructor(toolbar: ActionsToolbar) {
    this.toolbar = toolbar;
    this.watcher.observe(toolbar, { aggregations: ['actionDefinitions'] });
  }

  destroy(): void {
    this.watcher.disconnect();
  }

  private follow({ object, name, mutation, child }: Change): void {
    // Undefined when the change comes from the toolbar itself, so an inserted definition then
    // becomes a top-level item.
    const owner = object instanceof ActionDefinition ? object : undefined;
    if (name === 'actionDefinitions' && mutation === 'insert') {
      this.insert(child, owner);
    } else if (name === 'actionDefinitions') {
      this.remove(child);
    } else if (owner) {
      // One changed property or tooltip makes the whole item be written again, as update doesn't
      // ask which one it was.
      update(owner);
    }
    this.toolbar._updateVisibility();
  }

  private insert(definition: ActionDefinition, parent: ActionDefinition | undefined): void {
    const item = this.createItem(definition);
    if (parent) {
      itemOf(parent)?.insertItem(item, parent.indexOfActionDefinition(definition));
    } else {
      this.toolbar._insertItem(item, this.toolbar.indexOfActionDefinition(definition));
    }
  }

  private remove(definition: ActionDefinition): void {
    // Nested definitions go first, so that each of them is unobserved and loses its link too, not
    // just the outermost one.
    for (const nested of definition.getActionDefinitions()) {
      this.remove(nested);
    }
    this.watcher.unobserve(definition);
    itemOf(definition)?.destroy();
    definition.setAssociation('_menuItem', null, true);
  }

  private createItem(definition: ActionDefinition): MenuItem {
    const subItems = definition.getActionDefinitions().map((nested) => this.createItem(nested));
    // The action is passed as a function, so a press reads the type and parameters of that moment.
    // That is why neither has to be among the observed properties below.
    const item = menuItems.create(
      this.toolbar.getCardInstance(),
      () => toAction(definition),
      subItems,
    );

    // Has to come before update, which finds the item through this association and would otherwise
    // do nothing.
    definition.setAssociation('_menuItem', item, true);
    update(definition);
    this.watcher.observe(definition, {
      properties: ['text', 'icon', 'startsSection', 'enabled', 'visible'],
      aggregations: ['tooltip', 'actionDefinitions'],
    });
    return item;
  }
}

export default DefinitionItems;

function update(definition: ActionDefinition): void {
  const item = itemOf(definition);
  if (item) {
    menuItems.label(item, toAction(definition));
    // The label covers only icon, text, tooltip and section start, so these two states are set
    // separately.
    item.setEnabled(definition.getEnabled()).setVisible(definition.getVisible());
  }
}

function itemOf(definition: ActionDefinition): MenuItem | undefined {
  return Element.getElementById(definition.getAssociation('_menuItem'));
}

function toAction(definition: ActionDefinition): CardMenuAction {
  return {
    type: definition.getType(),
    parameters: definition.getParameters() ?? undefined,
    text: definition.getText(),
    icon: definition.getIcon(),
    tooltip: definition.getTooltip_AsString() ?? undefined,
    startsSection: definition.getStartsSection(),
    action: () => definition.firePress(),
  };
}
