/** Finds out once how the document behaves where platforms differ. */

let isZero: boolean | undefined;

const _FeatureDetection = {
  /** Whether a right-to-left box that shows its beginning reports the scroll position 0. */
  initialScrollPositionIsZero(): boolean {
    isZero ??= measureInitialScrollPosition() === 0;
    return isZero;
  },
};

function measureInitialScrollPosition(): number {
  const box = document.createElement('div');
  box.innerHTML =
    '<div dir="rtl" style="position:fixed;top:0;left:0;width:1px;height:1px;overflow:hidden">' +
    '<div style="width:2px">' +
    '<span style="display:inline-block;width:1px"></span>'.repeat(2) +
    '</div></div>';

  document.documentElement.append(box);
  const { scrollLeft } = box.firstElementChild!;
  box.remove();
  return scrollLeft;
}

export default _FeatureDetection;
