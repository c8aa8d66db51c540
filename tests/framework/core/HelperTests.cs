/*
 * Exercises compression, the singleton factory, string and enum helpers, and push authorization
 * through their public methods. xUnit constructs the class anew for each test case, so the
 * constructor resets shared static state and attaches a new console log before the test body runs.
 * The push tests reach the simulated platform through PushService and PlatformServices, change its
 * token or status there, and then check what the shared authorization object reports. The factory
 * tests get their instances from the nested HenInitializer, whose two hens share one key.
 */
using Nexo;
using Outside;
using Outside.Notifications;
using Vrelworks.Framework.Core.Common;
using Vrelworks.Framework.Core.Compression;
using Vrelworks.Framework.Core.Factory;
using Vrelworks.Framework.Core.NotificationAuthorization;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Persistence.Adapters;
using Xunit;

namespace Framework.Tests;

/// <summary>Tests the framework's small helpers, from compression and text functions to push messages.</summary>
public sealed class HelperTests
{
    /// <summary>
    /// Casts to the desktop implementation because the tests need RenewToken and Availability. As a
    /// property, it reads PlatformServices.Push again on each use instead of keeping an instance
    /// from before the reset.
    /// </summary>
    private static DesktopPushService PushService => (DesktopPushService)PlatformServices.Push;

    private readonly ConsoleLog _console;

    public HelperTests()
    {
        // Tests here change statics, such as the global log level and the availability code, so
        // the reset must come before the test body.
        StaticState.Reset();
        _console = new ConsoleLog();
    }

    /// <summary>The initialiser creates two instances with the same key.</summary>
    [Theory]
    [InlineData(true, "first")]
    [InlineData(false, "second")]
    public void AFactoryKeepsTheFirstOrLastInstanceOfAKey(bool preventsOverride, string expectedName)
    {
        // GetAllData yields "first" and then "second" under the key "hen". With true, the second
        // is refused and "first" stays. With false, the second replaces it. The count is 1 in both
        // cases.
        var factory = new SingletonFactory(new HenInitializer());
        factory.Init(preventsOverride);
        Assert.Equal(expectedName, (factory.Get("hen") as Hen)?.Name);
        Assert.Equal(1, factory.Count());
    }

    [Fact]
    public void AnInstanceCannotBeAddedBeforeTheFactoryIsInitialized()
    {
        var factory = new SingletonFactory(new HenInitializer());
        // Adding before Init raises no exception; the instance is silently dropped, as the two
        // checks below show.
        factory.Add("hen", new Hen("early"));
        Assert.False(factory.Contains("hen"));
        Assert.Equal(0, factory.Count());
    }

    /// <summary>
    /// The second text holds characters outside ASCII and an emoji that takes two UTF-16 units, so
    /// an encoding that loses either would fail the comparison.
    /// </summary>
    [Theory]
    [InlineData("")]
    [InlineData("ÿé 🐄")]
    public void ACompressedTextCanBeDecompressed(string text) =>
        Assert.Equal(text, CompressUtils.DecompressGzip(CompressUtils.CompressGzip(text)));

    /// <summary>Changes each bit after the header. The text must then be rejected, unless the change has no effect.</summary>
    [Fact]
    public void DamagedCompressedTextIsDetected()
    {
        const string text = "Corn, wheat and eggs for the market.";
        // The compressed form is Base64 over a four-byte length followed by the gzip stream.
        const int lengthSize = sizeof(int);
        const int gzipHeaderSize = 10;
        var compressed = Convert.FromBase64String(CompressUtils.CompressGzip(text));
        // Starts at bit (4 + 10) * 8 = 112, the first bit of byte 14, where the deflate data
        // begins. The loop also covers the checksum and size at the end of the gzip stream.
        for (var bit = (lengthSize + gzipHeaderSize) * 8; bit < compressed.Length * 8; bit++)
        {
            // A fresh copy keeps the damage to a single bit per round.
            byte[] damaged = [.. compressed];
            // Bit 117, for example, lies in byte 117 / 8 = 14 with the mask 1 << 5 = 32.
            damaged[bit / 8] ^= (byte)(1 << (bit % 8));
            try
            {
                // A flipped bit may be harmless, for example in the padding after the last deflate
                // block, so the unchanged text is accepted too. A wrong text fails here, because
                // the catch below takes InvalidDataException alone.
                Assert.Equal(text, CompressUtils.DecompressGzip(Convert.ToBase64String(damaged)));
            }
            catch (InvalidDataException)
            {
                // The damage was detected.
            }
        }
    }

    /// <summary>A short string that claims to contain two gigabytes must not cause an allocation of that size.</summary>
    [Fact]
    public void TheDeclaredLengthOfCompressedTextIsNotTrusted()
    {
        var compressed = Convert.FromBase64String(CompressUtils.CompressGzip("corn"));
        // Overwrites the four length bytes in place with 2,147,483,647 and leaves the gzip stream
        // intact, so the declared length is the sole contradiction.
        BitConverter.GetBytes(int.MaxValue).CopyTo(compressed, 0);
        // The counter covers the current thread alone, so tests running in parallel do not disturb
        // the measurement.
        var allocatedBytesBefore = GC.GetAllocatedBytesForCurrentThread();
        Assert.Throws<InvalidDataException>(() => CompressUtils.DecompressGzip(Convert.ToBase64String(compressed)));
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - allocatedBytesBefore, 0, 1_000_000);
    }

    [Fact]
    public void ALongTextCanBeCompressed()
    {
        // Repeated characters shrink to a tiny fraction of their size. Checks on the declared
        // length must therefore still accept a very high compression ratio.
        var text = new string('a', 1_000_000);
        Assert.Equal(text, CompressUtils.DecompressGzip(CompressUtils.CompressGzip(text)));
    }

    /// <summary>Four bytes for the length and 20 bytes for an empty gzip stream.</summary>
    [Fact]
    public void AnEmptyCompressedTextHas24Bytes() => Assert.Equal(24, Convert.FromBase64String(CompressUtils.CompressGzip("")).Length);

    [Fact]
    public void OnlyAsciiLettersAndDigitsAreAlphanumeric()
    {
        Assert.True("abc".IsAlpha());
        Assert.False("".IsAlpha());
        Assert.False("é".IsAlpha());
        // A regular expression that ends in $ would accept a final line break, which this case
        // rules out.
        Assert.False("abc\n".IsAlpha());
        Assert.True("a1".IsAlphaNumeric());
        Assert.False("a_1".IsAlphaNumeric());
        Assert.True("a_1".IsAlphaNumericWithUnderscore());
    }

    [Fact]
    public void Base64CanBeUsedInUrls()
    {
        Assert.Equal("YWJj", "abc".ToBase64());
        // Plus becomes a hyphen, the slash becomes an underscore, and the padding at the end is
        // dropped.
        Assert.Equal("a-b_c", "a+b/c==".Base64ToUrl());
    }

    [Fact]
    public void EnumsAreConvertedWithoutRegardToCase()
    {
        Assert.Equal("monday", EnumUtils.ToString(DayOfWeek.Monday, toLower: true));
        Assert.Null(EnumUtils.ToString(value: null, toLower: true));
        Assert.Equal(DayOfWeek.Monday, EnumUtils.Parse<DayOfWeek>("MONDAY"));
    }

    [Fact]
    public void TheDeviceTokenIsStoredAndNeverLogged()
    {
        // At the default level, debug and info messages are dropped, and a token written in one of
        // them would go unnoticed by the last two checks.
        Logger.GlobalSettings.Level = LogLevel.Debug;
        var storage = new PersistencyService([new PlayerPrefsAdapter()]);
        var authorization = BaseNotificationAuthorization.Instance;
        authorization.Initialize(storage);
        var token = authorization.GetDeviceToken()!;
        Assert.True(authorization.IsAvailable());
        // The token is a hexadecimal string, so two characters give one byte.
        Assert.Equal(Convert.FromHexString(token), authorization.GetDeviceTokenBytes());

        // A renewed token is used only after the game has requested it.
        PushService.RenewToken();
        Assert.Equal(token, authorization.GetDeviceToken());
        // This call adopts the renewed token. From here on, the text form, the byte form and the
        // stored value must agree.
        var renewedToken = authorization.GetRefreshedToken()!;
        Assert.NotEqual(token, renewedToken);
        Assert.Equal(renewedToken, authorization.GetDeviceToken());
        Assert.Equal(renewedToken, storage.GetString("key_device_token", ""));
        Assert.Equal(Convert.FromHexString(renewedToken), authorization.GetDeviceTokenBytes());
        Assert.Equal(renewedToken, ((NotificationAuthorization)authorization).GetAndroidToken(shouldNewToken: false));

        Assert.False(_console.Contains(token));
        Assert.False(_console.Contains(renewedToken));
    }

    [Fact]
    public void PushMessagesNeedThePlatformsServices()
    {
        var authorization = BaseNotificationAuthorization.Instance;
        authorization.Initialize(new PersistencyService([new PlayerPrefsAdapter()]));

        // These codes mean that the services are missing, disabled, invalid or unreachable. With other codes, messages still arrive.
        var unavailableCodes = Enumerable.Range(0, 20).Where(statusCode =>
        {
            // Where is lazy, so this assignment runs while the assertion below enumerates the
            // codes 0 to 19, and each code is set just before it is judged.
            PushService.Availability = statusCode;
            return !authorization.IsAvailable();
        });
        Assert.Equal([1, 3, 9, 16], unavailableCodes);

        // The enumeration leaves the last code, 19, behind. Code 0 counts as available, so the
        // missing Play services alone must cause the result below.
        PushService.Availability = 0;
        PlatformServices.Phone.HasPlayServices = false;
        Assert.False(authorization.IsAvailable());
    }

    private sealed class HenInitializer : IFactoryInitializer<ISingletonInstance>
    {
        public void Init()
        {
        }

        /// <summary>
        /// The order matters, because the factory test expects "first" or "second" depending on
        /// which instance wins.
        /// </summary>
        public List<ISingletonInstance> GetAllData() => [new Hen("first"), new Hen("second")];
    }

    private sealed record Hen(string Name) : ISingletonInstance
    {
        /// <summary>
        /// Ignores Name on purpose of the test: differently named hens collide under one key.
        /// </summary>
        public string GetSingletonKey() => "hen";
    }
}
