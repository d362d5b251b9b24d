/** What a frame asks of the optional controls around its chart. */
export interface FrameControl {
  destroy(): void;
}

const MODULES = new Map([['morpher', 'kaw/viz/vizframe/controls/morpher/Morpher']]);

const ControlFactory = {
  /** Null for an unknown name, and for a control that can't be loaded or made. */
  createControl(name: string, ...given: unknown[]): FrameControl | null {
    const module = MODULES.get(name);
    try {
      return module
        ? new (kaw.ui.requireSync<new (...given: unknown[]) => FrameControl>(module))(...given)
        : null;
    } catch {
      return null;
    }
  },
};

export default ControlFactory;
