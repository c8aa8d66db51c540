using System.Security.Cryptography;
using Nexo;

namespace Outside.Phone;

/// <summary>
/// The phone that the program believes to run on, and what a developer can change about it. Changes last; much of the stack asks only
/// once in a run, so they show fully after the next start. Any thread.
/// </summary>
public sealed class PhoneSettings
{
    private const string ProfileKey = "phone_profile";
    private const string ServicesKey = "phone_without_play_services";
    private const string CurrenciesKey = "phone_without_currencies";
    private const string LocalesKey = "phone_locales";
    private const string IdKey = "phone_android_id";

    /// <summary>A phone, unless a developer has chosen another device.</summary>
    public PhoneProfile Profile
    {
        get => PhoneProfile.All.FirstOrDefault(static profile => profile.Model == Preferences.GetText(ProfileKey), PhoneProfile.Phone);
        set => Keep(ProfileKey, value.Model);
    }

    /// <summary>Whether Google's services are installed. They are unless a developer takes them away.</summary>
    public bool HasPlayServices
    {
        get => Preferences.GetText(ServicesKey).Length == 0;
        set => Keep(ServicesKey, value ? "" : "true");
    }

    /// <summary>Whether the phone can tell which currency belongs to which locale.</summary>
    public bool KnowsCurrencies
    {
        get => Preferences.GetText(CurrenciesKey).Length == 0;
        set => Keep(CurrenciesKey, value ? "" : "true");
    }

    /// <summary>
    /// The owner's languages, the preferred one first, such as "de_AT". Without a choice it is the language of this machine.
    /// </summary>
    public IReadOnlyList<string> Locales
    {
        get => Preferences.GetText(LocalesKey) is { Length: > 0 } chosen ? chosen.Split(',') : [MachineLocale];
        set => Keep(LocalesKey, string.Join(',', value));
    }

    /// <summary>The id that the system gives this program: sixteen hexadecimal digits.</summary>
    public string AndroidId
    {
        get
        {
            if (!Preferences.Has(IdKey))
            {
                Keep(IdKey, RandomNumberGenerator.GetHexString(16, lowercase: true));
            }

            return Preferences.GetText(IdKey);
        }
    }

    private static string MachineLocale => Device.Country.Length > 0 ? $"{Device.Language}_{Device.Country}" : Device.Language;

    private static void Keep(string key, string text)
    {
        Preferences.SetText(key, text);
        Preferences.SaveSoon();
    }
}
