using Nexo;

/// <summary>The two sprites of a toggle.</summary>
public sealed record ToggleSprites(Sprite onSprite, Sprite offSprite);
