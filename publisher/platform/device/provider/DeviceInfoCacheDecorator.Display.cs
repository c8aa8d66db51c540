namespace Quenza.Core.Platform;

public partial class DeviceInfoCacheDecorator
{
    private static readonly Size NoSize = new();
    private static readonly Rect NoFrame = new();

    public override int DisplayCount => Ask(static device => device.DisplayCount, 0, Negative);

    public override Size VirtualScreenSize => Ask(static device => device.VirtualScreenSize, NoSize, Absent);

    public override Size MainDisplaySize => Ask(static device => device.MainDisplaySize, NoSize, Absent);

    public override Size MainDisplayPhysicalSize => Ask(static device => device.MainDisplayPhysicalSize, NoSize, Absent);

    public override Rect MainDisplayNotchFrame => Ask(static device => device.MainDisplayNotchFrame, NoFrame, Absent);

    public override float MainDisplayDpi => Ask(static device => device.MainDisplayDpi, 0, Negative);

    public override int MainDisplayRefreshRate => Ask(static device => device.MainDisplayRefreshRate, 0, Negative);

    public override int ScreenHeight => _cache.ScreenHeight is var known and >= 1
        ? known
        : Keep(ref _cache.ScreenHeight, static device => device.ScreenHeight, 0, Negative);

    public override int ScreenWidth => _cache.ScreenWidth is var known and >= 1
        ? known
        : Keep(ref _cache.ScreenWidth, static device => device.ScreenWidth, 0, Negative);

    public override double ScreenDpi => _cache.ScreenDPI is var known and > 0
        ? known
        : Keep(ref _cache.ScreenDPI, static device => device.ScreenDpi, 0, Negative);
}
