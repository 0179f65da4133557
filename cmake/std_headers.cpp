// Carries the precompiled standard headers that every library shares.
