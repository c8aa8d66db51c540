namespace Quenza.Qdk.Services.Identity;

/// <summary>The kind of an id that a device has for advertisers.</summary>
public enum AdvertisementIdentitifer
{
    Idfa = 0,
    Idfv = 1,
    AndroidId = 2,
    GoogleAdvertisingId = 3,
}
