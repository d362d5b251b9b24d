import { BaseObject } from '../../ui/base/BaseObject.ts';
import { declareClass } from '../../ui/base/declareClass.ts';

/** What the navigation library throws. Its code is the name of a class, a point, and the reason. */
export class NavError extends BaseObject {
  static {
    declareClass(this, 'kaw.qo.navigation.NavError');
  }

  private readonly errorCode: string;

  constructor(errorCode: string) {
    super();
    this.errorCode = errorCode;
  }

  getErrorCode(): string {
    return this.errorCode;
  }

  override toString(): string {
    return this.errorCode;
  }
}

export default NavError;
