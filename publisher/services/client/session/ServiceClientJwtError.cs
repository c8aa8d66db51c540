namespace Quenza.Qdk.Services.Common;

/// <summary>The reason why a JWT could not be exchanged for a session.</summary>
public enum ServiceClientJwtError
{
    Internal = 0,

    /// <summary>The text is not a JWT.</summary>
    Invalid = 1,
}
