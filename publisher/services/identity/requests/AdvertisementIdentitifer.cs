namespace Quenza.Qdk.Services.Identity;

/// <summary>The type of a device's advertising ID.</summary>
public enum AdvertisementIdentitifer
{
    Idfa = 0,
    Idfv = 1,
    AndroidId = 2,
    GoogleAdvertisingId = 3,
}
