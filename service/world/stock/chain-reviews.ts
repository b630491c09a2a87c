/** 1: the head office reviews what its clinics order before it is booked. Tests switch it on. */
export class ChainReviews {
  stockCheckChainReview = 0;
  stockInChainReview = 0;
  stockOutChainReview = 0;
  stockTransChainReview = 0;
  stockReceptionChainReview = 0;
  /** 1: a transfer between clinics may name another cost than the stock's */
  stockTransDiffPrice = 1;
}
