/*
 * Tests the conversion of plugin responses into device properties, with valid, odd and malformed
 * input. A test passes one response to CreateDeviceInfo, which installs a FixedResponsePlugin
 * under the Java class name and returns a new DeviceInfoNexoAndroid. Reading a property then calls
 * the plugin, which gives the response back directly or wrapped in a Result. The assertions look
 * at the converted value and, where a response is invalid or carries an exception, at the log.
 */
using System.Globalization;
using Outside;
using Outside.Phone;
using Publisher.Tests.Kernel;
using Quenza.Core.Platform;
using Xunit;

namespace Publisher.Tests.Device;

/// <summary>Tests how the responses of the phone's plugin are read, including invalid responses.</summary>
public class PluginResponseTests : PublisherTestBase
{
    /// <summary>Each entry has a property, the plugin's response and the text of the resulting value.</summary>
    public static TheoryData<string, object, string?> Responses => new()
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

    /// <summary>
    /// "1:2:30:4.5" shows the order of a notch frame: position 1, 2 first, then width 30 and height
    /// 4.5. A thermal state of 7 becomes "Other", while -1 means "Unknown". Text flags ignore case,
    /// so "TRUE" is accepted, but "yes" is "Unknown" and not false.
    /// </summary>
    [Theory]
    [MemberData(nameof(Responses))]
    public void PluginResponsesAreConvertedToProperties(string propertyName, object response, string? expectedText)
    {
        // The property is read by name, so a single test body serves results of different types,
        // which are then compared as text.
        var value = typeof(DeviceInfoBase).GetProperty(propertyName)!.GetValue(CreateDeviceInfo(response));

        Assert.Equal(expectedText, Convert.ToString(value, CultureInfo.InvariantCulture));
    }

    [Theory]
    [InlineData("Android OS ")]
    [InlineData("Windows 17")]
    public void AnInvalidVersionIsLogged(string system)
    {
        // Null is returned instead of a guessed version when the prefix is wrong or no number
        // follows it. The logged message keeps the response unchanged, including a trailing space.
        Assert.Null(CreateDeviceInfo(system).OperatingSystemVersion);
        Assert.Equal(["Failed to parse Android version: " + system], LoggedMessages);
    }

    /// <summary>
    /// The first entry has an external flag of 1 and reads as True, the second has a JSON true and
    /// reads as False. The second also lacks a free size, which turns into "Unknown" without losing
    /// the volume. Unfinished JSON gives no volumes and does not throw.
    /// </summary>
    [Theory]
    [InlineData("""[{"TotalSizeInBytes":64,"FreeSizeInBytes":32,"IsExternal":1}]""", "32 of 64, True")]
    [InlineData("""[{"TotalSizeInBytes":"64","IsExternal":true}]""", "Unknown of 64, False")]
    [InlineData("[]", "")]
    [InlineData("{", "")]
    public void StorageVolumesAreParsedFromJson(string json, string expected) => Assert.Equal(
        expected,
        string.Join(';', CreateDeviceInfo(json).DeviceStorageInfos.Select(
            static disk => $"{disk.RemainingSizeInBytes} of {disk.TotalSizeInBytes}, {disk.IsExternalStorage}")));

    [Fact]
    public void AReportedExceptionIsLoggedAndTheValueIsUsed()
    {
        // A reported exception does not invalidate the response: the carrier name is still
        // returned, and the log names the Java method with the exception text on a second line.
        Assert.Equal("Carrier", CreateDeviceInfo("Carrier", "no permission").CarrierName);
        Assert.Equal(["Exception in Java method Quenza_Core_Platform_CarrierName\nno permission"], LoggedMessages);
    }

    private static DeviceInfoNexoAndroid CreateDeviceInfo(object response, string exception = "")
    {
        // Registration comes first, because the new object gets its values from the class under
        // this name. Each call installs a plugin with its own response.
        PlatformServices.Java.Register("com.quenza.core.platform.DeviceInfo", new FixedResponsePlugin(response, exception));
        return new DeviceInfoNexoAndroid();
    }

    /// <summary>Returns the same value for every method, in the type that the method returns.</summary>
    private sealed class FixedResponsePlugin(object response, string exception) : JavaClass
    {
        /// <summary>
        /// Only these two methods return a bare string, so their response must be text. For the
        /// others the caller picks a field of the Result.
        /// </summary>
        public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments) =>
            method.EndsWith("_OperatingSystem", StringComparison.Ordinal) || method.EndsWith("_TimeZone", StringComparison.Ordinal)
                ? (string)response
                : new Result(response, exception);
    }

    private sealed class Result(object response, string exception) : JavaObject
    {
        /// <summary>
        /// A numeric response has to be a boxed double, because unboxing does not convert an int.
        /// The unused field is never cast, so a response needs to fit only the field that the
        /// property reads.
        /// </summary>
        public override JavaValue ReadField(string field) => field switch
        {
            "exceptionString" => exception,
            "doubleResult" => (double)response,
            "stringResult" => (string)response,
            _ => base.ReadField(field),
        };
    }
}
