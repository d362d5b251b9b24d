import type UIComponent from './UIComponent.ts';

/**
 * Whether a component is seen, and all below it with it: its tree is in the document, and neither it nor
 * a component around it is hidden. A component is told before and after that changes, around all that is
 * told to those that it holds.
 */
export class Sight {
  private readonly _component: UIComponent;
  private _isAttached = false;
  private _isHidden = false;
  /** As it was when the parent last said so. */
  private _isParentVisible = false;

  constructor(component: UIComponent) {
    this._component = component;
  }

  get isAttached(): boolean {
    return this._isAttached;
  }

  isVisible(): boolean {
    const isInSight = !this._component.parent || this._isParentVisible;
    return this._isAttached && !this._isHidden && isInSight;
  }

  attach(): void {
    this._isAttached = true;
    this._isParentVisible = this._component.parent?.visibility() ?? false;

    this._during('Show', this.isVisible(), () => {
      for (const child of this._component.children.values()) {
        child.markAttached();
      }
    });
  }

  /** A component that has just left its parent knows whether it was visible there. */
  detach(wasVisible = this.isVisible()): void {
    this._isAttached = false;
    this._during('Hide', wasVisible, () => {
      for (const child of this._component.children.values()) {
        child.markDetached();
      }
    });
  }

  hide(): void {
    if (!this._isHidden) {
      this._during('Hide', this.isVisible(), () => {
        this._isHidden = true;
        this._component.container.style.display = 'none';
        this._hideChildren();
      });
    }
  }

  show(): void {
    if (this._isHidden) {
      this._isHidden = false;
      this._during('Show', this.isVisible(), () => {
        this._component.container.style.display = 'block';
        this._showChildren();
      });
    }
  }

  private _hideChildren(): void {
    for (const { sight } of this._component.children.values()) {
      sight._during('Hide', sight.isVisible(), () => {
        sight._isParentVisible = false;
        sight._hideChildren();
      });
    }
  }

  private _showChildren(): void {
    for (const { sight } of this._component.children.values()) {
      const wasVisible = sight.isVisible();

      sight._isParentVisible = this.isVisible();
      sight._during('Show', !wasVisible && sight.isVisible(), () => sight._showChildren());
    }
  }

  private _during(change: 'Show' | 'Hide', isTold: boolean, happen: () => void): void {
    const component = this._component;

    if (isTold) {
      component[`doBefore${change}`]();
      component.fireEvent(`before${change}`);
    }
    happen();
    if (isTold) {
      component[`doAfter${change}`]();
      component.fireEvent(`after${change}`);
    }
  }
}

export default Sight;
