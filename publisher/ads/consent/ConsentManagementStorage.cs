using System.Globalization;
using Nexo;

namespace Quenza.Ads;

/// <summary>Stores the ID of the player whose consent was last updated, and the time of the update.</summary>
public class ConsentManagementStorage
{
    private const string Tag = "ConsentManagementStorage";
    private const string PlayerKey = "qade_cmp_player_id";
    private const string LastUpdatedKey = "qade_cmp_last_updated";
    private const string ConsentDeniedKey = "qade_cmp_has_called_set_user_consent_false";

    public string PlayerId
    {
        get => Preferences.GetText(PlayerKey) ?? "";
        set
        {
            Preferences.SetText(PlayerKey, value);
            Preferences.SaveSoon();
        }
    }

    public DateTimeOffset? LastUpdated
    {
        get
        {
            var storedText = Preferences.GetText(LastUpdatedKey);
            if (string.IsNullOrWhiteSpace(storedText))
            {
                AdLogger.Info($"{Tag}: There is no value available for LastUpdated");
                return null;
            }

            var isNumber = long.TryParse(storedText, NumberStyles.Integer, CultureInfo.InvariantCulture, out var milliseconds);
            return isNumber ? FromUnixMilliseconds(milliseconds) : null;
        }

        set
        {
            if (value is not { } time)
            {
                AdLogger.Info($"{Tag}: Cannot set LastUpdated because it is null");
                return;
            }

            Preferences.SetText(LastUpdatedKey, time.ToUnixTimeMilliseconds().ToString(CultureInfo.InvariantCulture));
            Preferences.SaveSoon();
        }
    }

    /// <summary>
    /// Whether the ad plug-in has notified its mediator that the player denied consent. Only true can be assigned; false is ignored.
    /// </summary>
    public bool HasCalledSetUserConsentFalse
    {
        get => Preferences.GetInt(ConsentDeniedKey) == 1;
        set
        {
            if (value)
            {
                Preferences.SetInt(ConsentDeniedKey, 1);
                Preferences.SaveSoon();
            }
        }
    }

    /// <summary>Converts a Unix time in milliseconds. Returns null if the time is out of range.</summary>
    internal static DateTimeOffset? FromUnixMilliseconds(long milliseconds)
    {
        var earliest = DateTimeOffset.MinValue.ToUnixTimeMilliseconds();
        var latest = DateTimeOffset.MaxValue.ToUnixTimeMilliseconds();
        return milliseconds >= earliest && milliseconds <= latest ? DateTimeOffset.FromUnixTimeMilliseconds(milliseconds) : null;
    }

    /// <summary>
    /// Stores the player's ID and the time of their latest consent update, unless the same time or a later one is already stored for this
    /// player.
    /// </summary>
    public void Flush(string? playerId, DateTimeOffset? lastUpdated)
    {
        if (string.IsNullOrWhiteSpace(playerId) || lastUpdated is not { } time)
        {
            AdLogger.Info($"{Tag}: Not flushing PlayerId and LastUpdated as values are either null or whitespaces");
            return;
        }

        if (playerId == PlayerId && LastUpdated >= time)
        {
            AdLogger.Info($"{Tag}: Not flushing PlayerId and LastUpdated as values are already up-to-date");
            return;
        }

        PlayerId = playerId;
        LastUpdated = time;
        AdLogger.Info($"{Tag}: {PlayerId} {LastUpdated:O}");
    }

    public void Clear()
    {
        Preferences.Delete(PlayerKey);
        Preferences.Delete(LastUpdatedKey);
        Preferences.Delete(ConsentDeniedKey);
        Preferences.SaveSoon();
        AdLogger.Info($"{Tag}: Cleared PlayerId and LastUpdated values from storage");
    }
}
