namespace Quenza.Qdk.Services.Common;

/// <summary>Why a token gave no session.</summary>
public enum ServiceClientJwtError
{
    Internal = 0,

    /// <summary>The text is no such token.</summary>
    Invalid = 1,
}
