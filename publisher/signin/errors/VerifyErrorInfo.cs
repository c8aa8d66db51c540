namespace Quenza.Authentication;

/// <summary>Describes a failed verification of an e-mail address.</summary>
public sealed class VerifyErrorInfo(VerifyError error, string? errMesg = null)
{
    public VerifyError Error { get; set; } = error;

    public string? ErrMesg { get; set; } = errMesg;
}
