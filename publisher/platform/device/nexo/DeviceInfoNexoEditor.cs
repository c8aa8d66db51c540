/*
 * Answers device queries with fixed placeholders where a development computer offers no phone
 * data, and with live values from the engine, the .NET runtime and the current culture elsewhere.
 * Some members are computed from others: PreferredLanguage from LocaleCode, CPUManufacturerName
 * from CPUProcessorName, and ClientId from FormFactor. This class stores nothing itself, so its
 * getters evaluate again on each read.
 */
using System.Globalization;
using Nexo;
using Quenza.Core.Util;

namespace Quenza.Core.Platform;

/// <summary>Provides device information on development computers, where no phone is available.</summary>
public class DeviceInfoNexoEditor : DeviceInfoNexoCommon
{
    public override TriState AreRemoteNotificationsEnabled => TriState.Unknown;

    public override TriState AreNotificationsDisplayed => TriState.Unknown;

    public override TriState IsAdTrackingEnabled => TriState.Unknown;

    public override string CarrierName => DeviceInfoConstants.UnknownValue;

    public override string ConnectionType => DeviceInfoConstants.UnknownValue;

    public override string CPUArchitectureName => DeviceInfoConstants.UnknownValue;

    public override string AndroidId => DeviceInfoConstants.UnknownValue;

    public override string AmazonAdvertisingId => DeviceInfoConstants.UnknownValue;

    public override string GoogleAdvertisingId => DeviceInfoConstants.UnknownValue;

    public override string GoogleAppSetId => DeviceInfoConstants.UnknownValue;

    public override string OperatingSystem => DeviceInfoConstants.UnknownValue;

    public override string Manufacturer => DeviceInfoConstants.UnknownValue;

    public override string DeviceModel => DeviceInfoConstants.UnknownValue;

    public override string DeviceName => DeviceInfoConstants.UnknownValue;

    public override Version? OperatingSystemVersion => null;

    public override string CPUProcessorName => Device.Processor.Name;

    /// <summary>
    /// Takes the text before the first space, so "Acme X1 3200" gives "Acme". Split returns at
    /// least one element, even for an empty name, so index 0 exists.
    /// </summary>
    public override string CPUManufacturerName => CPUProcessorName.Split(' ')[0];

    public override int CPUMaxClockSpeedInMhz => Device.Processor.Megahertz;

    public override int CPUNumberOfPhysicalCores => 0;

    public override int CPUNumberOfLogicalCores => Device.Processor.Count;

    /// <summary>
    /// The invariant culture has an empty name, which is replaced here so that callers get a usable
    /// code.
    /// </summary>
    public override string LocaleCode => CultureInfo.CurrentCulture.Name is { Length: > 0 } name ? name : "en-US";

    public override string PreferredLanguage => LocaleCode;

    public override string TimeZone => TimeZoneInfo.Local.Id;

    public override FormFactor FormFactor => FormFactor.Unknown;

    /// <summary>
    /// FormFactor is Unknown in this class, so the result is AndroidPhone unless a subclass reports
    /// Tablet.
    /// </summary>
    public override ClientId ClientId => FormFactor == FormFactor.Tablet ? ClientId.AndroidTablet : ClientId.AndroidPhone;

    public override Platform Platform => Platform.Android;

    public override double DeviceMemoryMB => Device.MemoryMegabytes;

    /// <summary>
    /// Counts the managed heap only, and false means that no garbage collection is awaited.
    /// 52,428,800 bytes give 50.0.
    /// </summary>
    public override double CurrentMemoryMB => GC.GetTotalMemory(false) / 1024.0 / 1024.0;

    public override double RemainingMemoryMB => -1;

    public override int ScreenHeight => Screen.Height;

    public override int ScreenWidth => Screen.Width;

    public override double ScreenDpi => Screen.Dpi;

    public override Task<int> CPULoadPercentage() => Task.FromResult(-1);
}
