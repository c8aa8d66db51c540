/*
 * Tests how raw answers from the phone's Java plug-in become typed device facts. Describe
 * registers a Plugin with one fixed answer and creates a DeviceInfoNexoAndroid, whose properties
 * then call it. The plug-in replies with plain text or with a Result whose fields hold a value and
 * an exception text. The tests compare the converted fact and, for bad versions and reported
 * exceptions, the log.
 */
using System.Globalization;
using Outside;
using Outside.Phone;
using Publisher.Tests.Kernel;
using Quenza.Core.Platform;
using Xunit;

namespace Publisher.Tests.Device;

/// <summary>How the answers of the phone's plug-in are read, the odd ones too.</summary>
public class PluginAnswerTests : KernelTest
{
    /// <summary>
    /// Numeric answers are written as doubles because Result unboxes them as such, and an int would
    /// fail. Sizes need exactly two parts separated by a colon, so "1080x2400" and "1080:2400:1"
    /// both end as 0 x 0. A version may use a comma, and a display count of 0 is raised to 1.
    /// </summary>
    public static TheoryData<string, object, string?> Answers => new()
    {
        { nameof(DeviceInfoBase.OperatingSystemVersion), "Android OS 13", "13.0" },
        { nameof(DeviceInfoBase.OperatingSystemVersion), "Android OS 12,1", "12.1" },
        { nameof(DeviceInfoBase.MainDisplaySize), "1080:2400", "1080 x 2400" },
        { nameof(DeviceInfoBase.MainDisplaySize), "1080x2400", "0 x 0" },
        { nameof(DeviceInfoBase.MainDisplaySize), "1080:2400:1", "0 x 0" },
        { nameof(DeviceInfoBase.MainDisplayNotchFrame), "1:2:30:4.5", "30 x 4.5 at 1, 2" },
        { nameof(DeviceInfoBase.ThermalState), 7.0, "Other" },
        { nameof(DeviceInfoBase.ThermalState), -1.0, "Unknown" },
        { nameof(DeviceInfoBase.DevicePowerMode), 0.0, "Balanced" },
        { nameof(DeviceInfoBase.DeviceBatteryChargingStatus), -1.0, "Unknown" },
        { nameof(DeviceInfoBase.DisplayCount), 0.0, "1" },
        { nameof(DeviceInfoBase.AreNotificationsDisplayed), "TRUE", "True" },
        { nameof(DeviceInfoBase.AreNotificationsDisplayed), "yes", "Unknown" },
        { nameof(DeviceInfoBase.TimeZone), "", "Unknown" },
    };

    [Theory]
    [MemberData(nameof(Answers))]
    public void AnAnswerBecomesAFact(string member, object answer, string? expected)
    {
        var fact = typeof(DeviceInfoBase).GetProperty(member)!.GetValue(Describe(answer));

        Assert.Equal(expected, Convert.ToString(fact, CultureInfo.InvariantCulture));
    }

    [Theory]
    [InlineData("Android OS ")]
    [InlineData("Windows 17")]
    public void AnUnreadableVersionIsLogged(string system)
    {
        // One text has the prefix but no number, the other has a number but the wrong prefix. Both
        // give null, and the log quotes the full text.
        Assert.Null(Describe(system).OperatingSystemVersion);
        Assert.Equal(["Failed to parse Android version: " + system], Logged);
    }

    /// <summary>
    /// Sizes may be numbers or quoted text, and a missing free size becomes "Unknown". The external
    /// flag counts when it is 1, while a JSON true reads as False. Broken JSON gives an empty list,
    /// like "[]".
    /// </summary>
    [Theory]
    [InlineData("""[{"TotalSizeInBytes":64,"FreeSizeInBytes":32,"IsExternal":1}]""", "32 of 64, True")]
    [InlineData("""[{"TotalSizeInBytes":"64","IsExternal":true}]""", "Unknown of 64, False")]
    [InlineData("[]", "")]
    [InlineData("{", "")]
    public void VolumesAreReadFromJson(string json, string expected) => Assert.Equal(
        expected,
        string.Join(';', Describe(json).DeviceStorageInfos.Select(static disk => $"{disk.RemainingSizeInBytes} of {disk.TotalSizeInBytes}, {disk.IsExternalStorage}")));

    [Fact]
    public void AReportedExceptionIsLoggedAndTheValueCounts()
    {
        // The exception text and the value arrive in the same Result, so logging the one does not
        // discard the other.
        Assert.Equal("Carrier", Describe("Carrier", "no permission").CarrierName);
        Assert.Equal(["Exception in Java method Quenza_Core_Platform_CarrierName\nno permission"], Logged);
    }

    private static DeviceInfoNexoAndroid Describe(object answer, string exception = "")
    {
        // The plug-in is registered before the device information is created, so that its calls
        // reach this answer.
        PlatformServices.Java.Register("com.quenza.core.platform.DeviceInfo", new Plugin(answer, exception));
        return new DeviceInfoNexoAndroid();
    }

    /// <summary>Gives the same answer to every question, in the form in which it was asked for.</summary>
    private sealed class Plugin(object answer, string exception) : JavaClass
    {
        /// <summary>
        /// The operating system and time zone methods return text directly. The other methods
        /// return an object from which the caller reads the fields it needs.
        /// </summary>
        public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments) =>
            method.EndsWith("_OperatingSystem", StringComparison.Ordinal) || method.EndsWith("_TimeZone", StringComparison.Ordinal)
                ? (string)answer
                : new Result(answer, exception);
    }

    private sealed class Result(object answer, string exception) : JavaObject
    {
        /// <summary>
        /// The cast happens only for the field that is read, so a text answer works as long as
        /// nobody asks for its double.
        /// </summary>
        public override JavaValue ReadField(string field) => field switch
        {
            "exceptionString" => exception,
            "doubleResult" => (double)answer,
            "stringResult" => (string)answer,
            _ => base.ReadField(field),
        };
    }
}
