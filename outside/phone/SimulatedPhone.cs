using System.Security.Cryptography;
using Nexo;

namespace Outside.Phone;

/// <summary>The stored settings of the simulated phone, which developers can change. Can be used from any thread.</summary>
/// <remarks>Much of the program reads these settings only once per run, so changes take full effect at the next start.</remarks>
public sealed class SimulatedPhone
{
    private const string ProfileKey = "phone_profile";
    private const string ServicesKey = "phone_without_play_services";
    private const string CurrenciesKey = "phone_without_currencies";
    private const string LocalesKey = "phone_locales";
    private const string IdKey = "phone_android_id";

    /// <summary>The kind of device to simulate, such as a tablet. By default, it is a phone.</summary>
    public PhoneProfile Profile
    {
        get => PhoneProfile.All.FirstOrDefault(static profile => profile.Model == Preferences.GetText(ProfileKey), PhoneProfile.Phone);
        set => Save(ProfileKey, value.Model);
    }

    /// <summary>Whether Google Play services are installed. By default, they are.</summary>
    public bool HasPlayServices
    {
        get => Preferences.GetText(ServicesKey).Length == 0;
        set => Save(ServicesKey, value ? "" : "true");
    }

    /// <summary>Whether the phone knows which currency belongs to which locale.</summary>
    public bool SupportsCurrencies
    {
        get => Preferences.GetText(CurrenciesKey).Length == 0;
        set => Save(CurrenciesKey, value ? "" : "true");
    }

    /// <summary>
    /// The preferred languages of the device's owner, most preferred first, such as "de_AT". By default, only the language of this
    /// computer.
    /// </summary>
    public IReadOnlyList<string> Locales
    {
        get => Preferences.GetText(LocalesKey) is { Length: > 0 } chosen ? chosen.Split(',') : [MachineLocale];
        set => Save(LocalesKey, string.Join(',', value));
    }

    /// <summary>The ID that the system assigns to this program: 16 hexadecimal digits.</summary>
    public string AndroidId
    {
        get
        {
            if (!Preferences.Has(IdKey))
            {
                Save(IdKey, RandomNumberGenerator.GetHexString(16, lowercase: true));
            }

            return Preferences.GetText(IdKey);
        }
    }

    private static string MachineLocale => Device.Country.Length > 0 ? $"{Device.Language}_{Device.Country}" : Device.Language;

    private static void Save(string key, string text)
    {
        Preferences.SetText(key, text);
        Preferences.SaveSoon();
    }
}
