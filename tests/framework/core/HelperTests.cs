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

public sealed class HelperTests
{
    private readonly ConsoleLog _console;

    public HelperTests()
    {
        ProcessState.Reset();
        _console = new ConsoleLog();
    }

    [Theory]
    [InlineData(true, "first")]
    [InlineData(false, "second")]
    public void AFactoryKeepsTheFirstOrLastInstanceOfAKey(bool preventsOverride, string expectedName)
    {
        var factory = new SingletonFactory(new HenInitializer());
        factory.Add("hen", new Hen("early"));
        Assert.False(factory.Contains("hen"));
        Assert.Equal(0, factory.Count());
        factory.Init(preventsOverride);
        Assert.Equal(expectedName, (factory.Get("hen") as Hen)?.Name);
        Assert.Equal(1, factory.Count());
    }

    [Theory]
    [InlineData("")]
    [InlineData("ÿé 🐄")]
    public void ACompressedTextCanBeDecompressed(string text) =>
        Assert.Equal(text, CompressUtils.DecompressGzip(CompressUtils.CompressGzip(text)));

    [Fact]
    public void DamagedCompressedTextIsDetected()
    {
        const string Text = "Corn, wheat and eggs for the market.";
        const int HeaderSize = sizeof(int) + 10;
        var packed = Convert.FromBase64String(CompressUtils.CompressGzip(Text));
        Assert.All(Enumerable.Range(HeaderSize * 8, (packed.Length - HeaderSize) * 8), bit =>
        {
            byte[] damaged = [.. packed];
            damaged[bit / 8] ^= (byte)(1 << (bit % 8));
            var exception = Record.Exception(() => Assert.Equal(Text, CompressUtils.DecompressGzip(Convert.ToBase64String(damaged))));
            Assert.True(exception is null or InvalidDataException, exception?.Message);
        });
    }

    /// <summary>A short string that claims to contain two gigabytes must not cause an allocation of that size.</summary>
    [Fact]
    public void TheDeclaredLengthOfCompressedTextIsNotTrusted()
    {
        Assert.Equal(24, Convert.FromBase64String(CompressUtils.CompressGzip("")).Length);
        var packed = Convert.FromBase64String(CompressUtils.CompressGzip("corn"));
        BitConverter.GetBytes(int.MaxValue).CopyTo(packed, 0);
        var before = GC.GetAllocatedBytesForCurrentThread();
        Assert.Throws<InvalidDataException>(() => CompressUtils.DecompressGzip(Convert.ToBase64String(packed)));
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 1_000_000);

        var corn = new string('a', 1_000_000);
        Assert.Equal(corn, CompressUtils.DecompressGzip(CompressUtils.CompressGzip(corn)));
    }

    [Fact]
    public void TextsAndEnumsAreConverted()
    {
        Assert.True("abc".IsAlpha());
        Assert.False("".IsAlpha());
        Assert.False("é".IsAlpha());
        Assert.False("abc\n".IsAlpha());
        Assert.True("a1".IsAlphaNumeric());
        Assert.False("a_1".IsAlphaNumeric());
        Assert.True("a_1".IsAlphaNumericWithUnderscore());
        Assert.Equal("YWJj", "abc".ToBase64());
        Assert.Equal("a-b_c", "a+b/c==".Base64ToUrl());
        Assert.Equal("monday", EnumUtils.ToString(DayOfWeek.Monday, toLower: true));
        Assert.Null(EnumUtils.ToString(value: null, toLower: true));
        Assert.Equal(DayOfWeek.Monday, EnumUtils.Parse<DayOfWeek>("MONDAY"));
    }

    [Fact]
    public void TheDeviceTokenIsStoredAndNeverLogged()
    {
        Logger.GlobalSettings.Level = LogLevel.Debug;
        var storage = new PersistencyService([new PlayerPrefsAdapter()]);
        var push = (DesktopPushService)PlatformServices.Push;
        var messages = BaseNotificationAuthorization.Instance;
        messages.Initialize(storage);
        var token = messages.GetDeviceToken()!;
        Assert.True(messages.IsAvailable());
        Assert.Equal(Convert.FromHexString(token), messages.GetDeviceTokenBytes());

        push.RenewToken();
        Assert.Equal(token, messages.GetDeviceToken());
        var renewed = messages.GetRefreshedToken()!;
        Assert.NotEqual(token, renewed);
        Assert.Equal(renewed, messages.GetDeviceToken());
        Assert.Equal(renewed, storage.GetString("key_device_token", ""));
        Assert.Equal(Convert.FromHexString(renewed), messages.GetDeviceTokenBytes());
        Assert.Equal(renewed, ((NotificationAuthorization)messages).GetAndroidToken(shouldNewToken: false));
        Assert.DoesNotContain(
            _console.Lines, line => line.Contains(token, StringComparison.Ordinal) || line.Contains(renewed, StringComparison.Ordinal));

        Assert.Equal([1, 3, 9, 16], Enumerable.Range(0, 20).Where(state =>
        {
            push.Availability = state;
            return !messages.IsAvailable();
        }));
        push.Availability = 0;
        PlatformServices.Phone.HasPlayServices = false;
        Assert.False(messages.IsAvailable());
    }

    private sealed class HenInitializer : IFactoryInitializer<ISingletonInstance>
    {
        public void Init()
        {
        }

        public List<ISingletonInstance> GetAllData() => [new Hen("first"), new Hen("second")];
    }

    private sealed record Hen(string Name) : ISingletonInstance
    {
        public string GetSingletonKey() => "hen";
    }
}
