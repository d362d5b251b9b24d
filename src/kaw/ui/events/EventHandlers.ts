/**
 * The handlers that an element or a delegate can have: "on" and the name of the event. They are
 * spelled out because only methods can be overridden by methods.
 */
import type { ControlEvent } from './ControlEvent.ts';

/**
 * Every member is optional, so an implementer defines only what it reacts to. One document event
 * can stand for several names: a plain Enter matches both "kawenter" and "kawselect". The key
 * names must agree with the checks in `PseudoEvents`.
 */
export interface EventHandlers {
  // events of the document
  onclick?(event: ControlEvent): void;
  ondblclick?(event: ControlEvent): void;
  /**
   * Marking the event as handled makes `Gestures` drop the press and its pending late tap, so the
   * finger that asked for the menu doesn't tap as well.
   */
  oncontextmenu?(event: ControlEvent): void;
  onfocusin?(event: ControlEvent): void;
  onfocusout?(event: ControlEvent): void;
  onkeydown?(event: ControlEvent): void;
  onkeypress?(event: ControlEvent): void;
  onkeyup?(event: ControlEvent): void;
  onmousedown?(event: ControlEvent): void;
  onmouseout?(event: ControlEvent): void;
  onmouseover?(event: ControlEvent): void;
  onmouseup?(event: ControlEvent): void;
  onselect?(event: ControlEvent): void;
  onselectstart?(event: ControlEvent): void;
  ondragstart?(event: ControlEvent): void;
  ondragenter?(event: ControlEvent): void;
  ondragover?(event: ControlEvent): void;
  ondragleave?(event: ControlEvent): void;
  ondragend?(event: ControlEvent): void;
  ondrop?(event: ControlEvent): void;
  oncompositionstart?(event: ControlEvent): void;
  oncompositionend?(event: ControlEvent): void;
  onpaste?(event: ControlEvent): void;
  oncut?(event: ControlEvent): void;
  oninput?(event: ControlEvent): void;
  onchange?(event: ControlEvent): void;

  // gestures, by finger or by mouse
  ontouchstart?(event: ControlEvent): void;
  /**
   * Mouse moves count only while a press by the primary button lasts; `Gestures` drops the others.
   */
  ontouchmove?(event: ControlEvent): void;
  ontouchend?(event: ControlEvent): void;
  /**
   * Also made by `Gestures` when a mouse press is released outside the pressed control. That event
   * carries a target but no coordinates.
   */
  ontouchcancel?(event: ControlEvent): void;
  ontap?(event: ControlEvent): void;
  ontaphold?(event: ControlEvent): void;
  /**
   * Comes at most once per press, after more than 30 pixels sideways within a second. From clientX
   * 100 to 60 is -40, which gives "swipe" and then "swipeleft".
   */
  onswipe?(event: ControlEvent): void;
  onswipeleft?(event: ControlEvent): void;
  onswiperight?(event: ControlEvent): void;

  // keys by their meaning, and the focus
  onkawenter?(event: ControlEvent): void;
  onkawspace?(event: ControlEvent): void;
  onkawselect?(event: ControlEvent): void;
  /**
   * The variants with "modifiers" need at least one modifier key, the plain ones none, so a key
   * press never matches both.
   */
  onkawselectmodifiers?(event: ControlEvent): void;
  onkawescape?(event: ControlEvent): void;
  onkawdelete?(event: ControlEvent): void;
  onkawbackspace?(event: ControlEvent): void;
  onkawbackspacemodifiers?(event: ControlEvent): void;
  onkawup?(event: ControlEvent): void;
  onkawupmodifiers?(event: ControlEvent): void;
  onkawdown?(event: ControlEvent): void;
  onkawdownmodifiers?(event: ControlEvent): void;
  onkawleft?(event: ControlEvent): void;
  onkawleftmodifiers?(event: ControlEvent): void;
  onkawright?(event: ControlEvent): void;
  onkawrightmodifiers?(event: ControlEvent): void;
  /**
   * Arrow down, or the sideways arrow towards the end of the line: right, but left when writing
   * runs right to left.
   */
  onkawnext?(event: ControlEvent): void;
  onkawnextmodifiers?(event: ControlEvent): void;
  onkawprevious?(event: ControlEvent): void;
  onkawpreviousmodifiers?(event: ControlEvent): void;
  /**
   * Pairs arrow up with the end of the line, so arrow up is both "kawincrease" and "kawprevious".
   */
  onkawincrease?(event: ControlEvent): void;
  onkawincreasemodifiers?(event: ControlEvent): void;
  onkawdecrease?(event: ControlEvent): void;
  onkawdecreasemodifiers?(event: ControlEvent): void;
  onkawhome?(event: ControlEvent): void;
  onkawhomemodifiers?(event: ControlEvent): void;
  onkawend?(event: ControlEvent): void;
  onkawendmodifiers?(event: ControlEvent): void;
  onkawpageup?(event: ControlEvent): void;
  onkawpageupmodifiers?(event: ControlEvent): void;
  onkawpagedown?(event: ControlEvent): void;
  onkawpagedownmodifiers?(event: ControlEvent): void;
  /**
   * Goes by the character, so Shift may be held, but not Ctrl or Command.
   */
  onkawplus?(event: ControlEvent): void;
  onkawminus?(event: ControlEvent): void;
  /**
   * F4 matches "kawhide" too; only Alt with arrow down or up tells the two apart.
   */
  onkawshow?(event: ControlEvent): void;
  onkawhide?(event: ControlEvent): void;
  onkawtabnext?(event: ControlEvent): void;
  onkawtabprevious?(event: ControlEvent): void;
  onkawskipforward?(event: ControlEvent): void;
  onkawskipback?(event: ControlEvent): void;
  onlongdragover?(event: ControlEvent): void;
  /**
   * Ctrl or Command with an arrow key, Home or End, and no other modifier.
   */
  ondragrearranging?(event: ControlEvent): void;
  onkawfocusleave?(event: ControlEvent): void;
}
