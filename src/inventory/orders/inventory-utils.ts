export class InventoryUtils {
  /** Whether `scope` contains an option. Each option is one bit. Both numbers can be texts. */
  static checkScopeOptionIsInScope(scopeId: number | string, scope: number | string | undefined): boolean {
    const [bit, bits] = [Number(scopeId), Number(scope)];
    const isOneBit = bit > 0 && (bit & (bit - 1)) === 0;
    return isOneBit && bits > 0 && (bits & bit) !== 0;
  }
}
