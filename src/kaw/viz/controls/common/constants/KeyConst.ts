/** The key codes that the controls compare with those of key events. */
const KeyConst = { UP: 38, DOWN: 40, ENTER: 13, SPACE: 32, ESC: 27 } as const;

export default KeyConst;
