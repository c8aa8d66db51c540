using Nexo;

/// <summary>The two pictures of a switch.</summary>
public sealed record ToggleSprites(Sprite onSprite, Sprite offSprite);
