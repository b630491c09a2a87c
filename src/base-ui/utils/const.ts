export class Const {
  static readonly mobileMaxLength = 11;

  /** decimal places that may be typed or shown */
  static readonly chineseMedicineSellPrecision = 2;
  static readonly chineseMedicineSellPricePrecision = 4;
  static readonly sellPricePrecision = 2;
  static readonly defaultPricePrescription = 2;

  /** the screen size that the design is drawn for, in design pixels */
  static readonly designWidth = 375;
  static readonly designHeight = 778;

  static readonly defaultUnit = "次";
  static readonly chineseMedicineDefaultUnit = "g";

  /** a tap sooner than this many milliseconds after the last one is ignored */
  static readonly clickDebounceTime = 300;

  /** layout units kept free above a full-height bottom sheet; a tap there closes the sheet */
  static readonly bottomSheetTopMargin = 120;
}
