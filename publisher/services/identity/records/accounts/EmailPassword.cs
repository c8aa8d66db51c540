using Quenza.Core.JsonUtil;
using Quenza.Core.QLogger;

namespace Quenza.Qdk.Services.Identity;

/// <summary>The state of a user account's password, including which kind of password the player has entered.</summary>
public sealed record EmailPassword
{
    private static readonly JsonMapping<EmailPassword> Mapping = new JsonMapping<EmailPassword>("emailPassword")
        .Flag("verified", static record => record.Verified, static (record, verified) => record.Verified = verified)
        .Flag("connected", static record => record.Connected, static (record, connected) => record.Connected = connected)
        .OptionalText("matched_password", static record => record.MatchedPassword?.ToString(), SetMatchedPassword);

    public EmailPassword()
    {
    }

    public EmailPassword(bool verified, bool connected, PasswordType? matchedPassword)
    {
        Verified = verified;
        Connected = connected;
        MatchedPassword = matchedPassword;
    }

    public bool Verified { get; set; }

    public bool Connected { get; set; }

    /// <summary>The kind of password that the player has entered, or null if the service has not reported a known kind.</summary>
    public PasswordType? MatchedPassword { get; set; }

    public static EmailPassword? Parse(string? text) => Mapping.Read(text);

    public static EmailPassword? Parse(JsonReader? reader) => Mapping.Read(reader);

    public JsonFragment ToJson() => Mapping.Write(this);

    public override string ToString() => ToJson().ToString();

    private static void SetMatchedPassword(EmailPassword record, string name)
    {
        if (Enum.GetNames<PasswordType>().Contains(name))
        {
            record.MatchedPassword = Enum.Parse<PasswordType>(name);
        }
        else
        {
            Log<IdentityService>.Info("Unknown value '{0}' in parsing emailPassword type", name);
        }
    }
}
