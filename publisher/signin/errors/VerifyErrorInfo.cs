namespace Quenza.Authentication;

/// <summary>Why an e-mail address was not verified.</summary>
public sealed class VerifyErrorInfo(VerifyError error, string? errMesg = null)
{
    public VerifyError Error { get; set; } = error;

    public string? ErrMesg { get; set; } = errMesg;
}
