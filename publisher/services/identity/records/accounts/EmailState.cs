using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;

namespace Quenza.Qdk.Services.Identity;

/// <summary>The e-mail address of a user account, whether it has been verified, and whether the player wants marketing e-mail.</summary>
public sealed record EmailState
{
    private static readonly JsonMapping<EmailState> Mapping = new JsonMapping<EmailState>("EmailState")
        .Text("id", static record => record.Id, static (record, id) => record.Id = id)
        .Flag("verified", static record => record.Verified, static (record, verified) => record.Verified = verified)
        .Flag("marketing_opt_in", static record => record.MarketingOptIn, static (record, optIn) => record.MarketingOptIn = optIn)
        .ReadOnlyFlag("attributed", static (record, attributed) => record.Attributed = attributed);

    public EmailState()
    {
    }

    /// <summary>Creates the state of an e-mail address. If the address is null, logs an error and leaves the object empty.</summary>
    public EmailState(string? id, bool verified, bool marketingOptIn, bool attributed)
    {
        if (Preconditions.NotNull(id, "id"))
        {
            Id = id;
            Verified = verified;
            MarketingOptIn = marketingOptIn;
            Attributed = attributed;
        }
    }

    /// <summary>The e-mail address.</summary>
    public string? Id { get; set; }

    public bool Verified { get; set; }

    public bool MarketingOptIn { get; set; }

    /// <summary>
    /// Whether the player has confirmed the address for use in this game. Read from responses, but not written by <see cref="ToJson"/>.
    /// </summary>
    public bool Attributed { get; set; }

    public static EmailState? Parse(string? text) => Mapping.Read(text);

    public static EmailState? Parse(JsonReader? reader) => Mapping.Read(reader);

    public JsonFragment ToJson() => Mapping.Write(this);

    public override string ToString() => ToJson().ToString();
}
