// The context that the host gave, while another one is looked at: it comes back on every way out.
#pragma once

#include "engine/alpha/records/engine.h"

class KeptContext {
 public:
  explicit KeptContext(RN5AWLingCmnInfo* cmn) : cmn_(cmn), context_(cmn->context) {}
  ~KeptContext() { cmn_->context = context_; }
  KeptContext(const KeptContext&) = delete;
  KeptContext& operator=(const KeptContext&) = delete;

 private:
  RN5AWLingCmnInfo* cmn_;
  RN5AWContext context_;
};
