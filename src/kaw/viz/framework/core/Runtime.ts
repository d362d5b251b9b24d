import GraphicModel from '../chartmodel/GraphicModel.ts';
import EffectManager from '../common/effect/EffectManager.ts';
import MarkManager from '../common/mark/MarkManager.ts';
import SemanticManager from '../common/semantic/SemanticManager.ts';
import EnvManager from '../env/EnvManager.ts';
import EventDispatcher from '../event/EventDispatcher.ts';
import type { DataAndFlag, EventName } from '../interaction/events.ts';
import type Interaction from '../interaction/Interaction.ts';
import PropertyManager from '../property/PropertyManager.ts';

/**
 * The managers of one chart, which every view, component and behaviour of it reaches. Who can be called
 * after the chart's end asks `isDestroyed` first: the accessors answer nothing then.
 */

export interface RuntimeOptions {
  effectManager?: EffectManager;
  envManager?: EnvManager;
}

interface Managers {
  property: PropertyManager;
  effect: EffectManager;
  semantic: SemanticManager;
  mark: MarkManager;
  scale: PropertyManager;
  zone: PropertyManager;
  status: PropertyManager;
  env: EnvManager;
  events: EventDispatcher;
  graphicModel: GraphicModel;
}

export class Runtime {
  /** Set by the chart application once it has made the interaction. */
  _interaction: Interaction | null = null;

  private _managers: Managers;

  private constructor(managers: Managers) {
    this._managers = managers;
    Object.seal(this);
  }

  static _create({ effectManager, envManager }: RuntimeOptions = {}): Runtime {
    const managers: Managers = {
      property: new PropertyManager(),
      effect: effectManager ?? new EffectManager(),
      semantic: new SemanticManager(),
      mark: new MarkManager(),
      scale: new PropertyManager(),
      zone: new PropertyManager(),
      status: new PropertyManager(),
      env: envManager ?? new EnvManager(),
      events: new EventDispatcher(),
      graphicModel: new GraphicModel(),
    };

    managers.semantic.setDependency(managers.property, managers.status);
    managers.status.add('interaction.holdSelection', false);
    return new Runtime(managers);
  }

  propertyManager(): PropertyManager {
    return this._managers.property;
  }

  effectManager(): EffectManager {
    return this._managers.effect;
  }

  semanticManager(): SemanticManager {
    return this._managers.semantic;
  }

  markManager(): MarkManager {
    return this._managers.mark;
  }

  /** The scale definitions by feed id. */
  scaleManager(): PropertyManager {
    return this._managers.scale;
  }

  zoneManager(): PropertyManager {
    return this._managers.zone;
  }

  statusManager(): PropertyManager {
    return this._managers.status;
  }

  envManager(): EnvManager {
    return this._managers.env;
  }

  eventDispatcher(): EventDispatcher {
    return this._managers.events;
  }

  /** What was drawn, for customizations to query. */
  graphicModel(): GraphicModel {
    return this._managers.graphicModel;
  }

  fireInteractionEvent<Name extends EventName>(name: Name, ...rest: DataAndFlag<Name>): void {
    this._interaction?.fireEvent(name, ...rest);
  }

  isDestroyed(): boolean {
    return !this._managers.property;
  }

  /** Lets go of the managers; ending them is the chart application's work. */
  destroy(): void {
    this._managers = {} as Managers;
  }
}

export default Runtime;
