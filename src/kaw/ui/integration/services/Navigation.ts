import { Service } from './Service.ts';

export interface NavigationContext {
  /** Those of the action, resolved. */
  parameters?: Record<string, unknown>;
}

/** The base of services that perform navigation actions, and say which of them are possible. */
export class Navigation extends Service {
  navigate(_context: NavigationContext): void {}

  /** False, also as a text, disables the action. */
  enabled(_context: NavigationContext): Promise<boolean | string> {
    return Promise.resolve(false);
  }

  hidden(_context: NavigationContext): Promise<boolean> {
    return Promise.resolve(false);
  }
}

export default Navigation;
