using Quenza.Core.JsonUtil;

namespace Quenza.Qdk.Services.Identity;

/// <summary>The options for passing a security challenge.</summary>
public sealed class SecurityChallengeInfo
{
    private static readonly JsonMapping<SecurityChallengeInfo> Mapping = new JsonMapping<SecurityChallengeInfo>("SecurityChallengeInfo")
        .Custom(
            "facebook",
            static record => record.FaceboookId?.ToJson(),
            static (record, reader) => record.FaceboookId = Option.Parse(reader))
        .Custom(
            "email_authcode",
            static record => record.EmailAuthId?.ToJson(),
            static (record, reader) => record.EmailAuthId = Option.Parse(reader))
        .Custom(
            "email_password",
            static record => record.EmailPasswordId?.ToJson(),
            static (record, reader) => record.EmailPasswordId = Option.Parse(reader))
        .Custom("captcha", static record => record.Captcha?.ToJson(), static (record, reader) => record.Captcha = Option.Parse(reader));

    private static readonly JsonMapping<Wrapper> WrapperMapping = new JsonMapping<Wrapper>("SecurityChallengeInfo wrapper")
        .Custom("security_challenge_options", static _ => null, static (record, reader) => record.Info = Parse(reader));

    public SecurityChallengeInfo()
    {
    }

    public SecurityChallengeInfo(Option? facebookId, Option? emailAuthId, Option? emailPasswordId, Option? captcha)
    {
        FaceboookId = facebookId;
        EmailAuthId = emailAuthId;
        EmailPasswordId = emailPasswordId;
        Captcha = captcha;
    }

    public Option? FaceboookId { get; set; }

    /// <summary>The option to enter a code that is sent by e-mail. Its ID is the e-mail address.</summary>
    public Option? EmailAuthId { get; set; }

    public Option? EmailPasswordId { get; set; }

    /// <summary>The option to solve a captcha. Its label is the URL of the captcha page.</summary>
    public Option? Captcha { get; set; }

    public static SecurityChallengeInfo? Parse(JsonReader? reader) => Mapping.Read(reader);

    /// <summary>
    /// Reads the options for passing a security challenge from the details of an error. Returns null if the details contain no options.
    /// </summary>
    public static SecurityChallengeInfo? ParseUnwrapping(JsonReader? reader) => WrapperMapping.Read(reader)?.Info;

    public JsonFragment ToJson() => Mapping.Write(this);

    public override string ToString() => ToJson().ToString();

    /// <summary>One way to pass a security challenge.</summary>
    public sealed class Option
    {
        private static readonly JsonMapping<Option> Mapping = new JsonMapping<Option>("SecurityChallengeInfo.Option")
            .Text("id", static record => record.Id, static (record, id) => record.Id = id)
            .Text("label", static record => record.Label, static (record, label) => record.Label = label);

        public Option()
        {
        }

        public Option(string? id, string? label)
        {
            Id = id;
            Label = label;
        }

        public string? Id { get; set; }

        public string? Label { get; set; }

        public static Option? Parse(JsonReader? reader) => Mapping.Read(reader);

        public JsonFragment ToJson() => Mapping.Write(this);

        public override string ToString() => ToJson().ToString();
    }

    private sealed class Wrapper
    {
        public SecurityChallengeInfo? Info { get; set; }
    }
}
