/** 1: the head office reviews what its clinics order before it is booked. Tests switch it on. */
export class ChainReviews {
  stockCheckChainReview = 0;
  stockInChainReview = 0;
  stockOutChainReview = 0;
  stockTransChainReview = 0;
  stockReceptionChainReview = 0;
}
