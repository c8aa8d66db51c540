using Quenza.Core.JsonUtil;

namespace Quenza.Qdk.Services.Identity;

/// <summary>Specifies whether the player must verify an e-mail address, and whether a code or a link is sent for this purpose.</summary>
public sealed class InitEmailAuthResult
{
    private static readonly JsonMapping<InitEmailAuthResult> Mapping = new JsonMapping<InitEmailAuthResult>("InitEmailAuthResult")
        .Flag(
            "verification_required",
            static record => record.RequireVerification,
            static (record, isRequired) => record.RequireVerification = isRequired)
        .Text(
            "method",
            static record => IdentityServiceUtils.VerificationMethodToString(record.VerificationMethod),
            static (record, method) => record.VerificationMethod = IdentityServiceUtils.StringToVerificationMethod(method));

    public InitEmailAuthResult()
    {
    }

    public InitEmailAuthResult(bool requireVerification, VerificationMethod verificationMethod)
    {
        RequireVerification = requireVerification;
        VerificationMethod = verificationMethod;
    }

    public bool RequireVerification { get; set; }

    public VerificationMethod VerificationMethod { get; set; }

    public static InitEmailAuthResult? Parse(JsonReader? reader) => Mapping.Read(reader);

    public JsonFragment ToJson() => Mapping.Write(this);

    public override string ToString() => ToJson().ToString();
}
