using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Advertising;

/// <summary>The settings of advertising: the accounts of the networks, and the slots by kind.</summary>
public static class AdsContext
{
    public const string Name = "AdsContext";
    private const string AdSlots = "adSlots";
    private const string QADEAppId = "QADEAppId";

    /// <summary>The slots of a kind; empty where none are declared.</summary>
    internal static AdSlotDefinition[] SlotsOf(AdType type) =>
        (Settings.GetInstance().GetData(Name, AdSlots) as IDictionary<AdType, AdSlotDefinition[]>)?.TryGetValue(type, out var slots) == true
            ? slots
            : [];

    /// <summary>Reads the settings.</summary>
    public sealed class Fetcher(Settings context)
    {
        /// <summary>The id under which the publisher's ad engine knows the game.</summary>
        public string? GetQADEAppId() => context.GetData(Name, QADEAppId) as string;
    }

    /// <summary>Writes the settings in a chain; values that are there already stay.</summary>
    public sealed class Builder
    {
        private readonly Settings _context;

        private Builder(Settings context)
        {
            _context = context;
            context.CreateContext(Name);
        }

        public static Builder Create(Settings context) => new(context);

        public Builder SetQADEAppId(string appId) => Put(QADEAppId, appId);

        public Builder SetAdmob(string appId) => Put("admobappidentifier", appId);

        public Builder SetAppLovin(string sdkKey) => Put("applovinsdkkey", sdkKey);

        public Builder AppendAdSlot(IDictionary<AdType, AdSlotDefinition[]> adSlots) => Put(AdSlots, adSlots);

        private Builder Put(string key, object value)
        {
            _context.PutData(Name, key, value);
            return this;
        }
    }
}
