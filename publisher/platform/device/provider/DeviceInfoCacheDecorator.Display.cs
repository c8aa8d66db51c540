/*
 * Serves the display and screen values of the wrapped provider. Members read through ReadValue ask
 * the provider on each access and fall back to 0 or an empty size or frame. The three Screen
 * members first look in _cache and call ReadAndCache only if no positive value is stored there.
 */
namespace Quenza.Core.Platform;

public partial class DeviceInfoCacheDecorator
{
    private static readonly Size EmptySize = new();
    private static readonly Rect EmptyFrame = new();

    public override int DisplayCount => ReadValue(static device => device.DisplayCount, 0, CheckNotNegative);

    public override Size VirtualScreenSize => ReadValue(static device => device.VirtualScreenSize, EmptySize, CheckNotNull);

    public override Size MainDisplaySize => ReadValue(static device => device.MainDisplaySize, EmptySize, CheckNotNull);

    public override Size MainDisplayPhysicalSize => ReadValue(static device => device.MainDisplayPhysicalSize, EmptySize, CheckNotNull);

    public override Rect MainDisplayNotchFrame => ReadValue(static device => device.MainDisplayNotchFrame, EmptyFrame, CheckNotNull);

    public override float MainDisplayDpi => ReadValue(static device => device.MainDisplayDpi, 0, CheckNotNegative);

    public override int MainDisplayRefreshRate => ReadValue(static device => device.MainDisplayRefreshRate, 0, CheckNotNegative);

    /// <summary>
    /// The field starts at 0, which means that nothing is cached. A reported 0 is valid and
    /// returned, but the next read asks the provider again. A reported -5 is logged and replaced by
    /// 0.
    /// </summary>
    public override int ScreenHeight => _cache.ScreenHeight is var cached and >= 1
        ? cached
        : ReadAndCache(ref _cache.ScreenHeight, static device => device.ScreenHeight, 0, CheckNotNegative);

    public override int ScreenWidth => _cache.ScreenWidth is var cached and >= 1
        ? cached
        : ReadAndCache(ref _cache.ScreenWidth, static device => device.ScreenWidth, 0, CheckNotNegative);

    /// <summary>
    /// The bound is above 0 rather than at least 1, because a fractional density such as 0.5 also
    /// counts as cached.
    /// </summary>
    public override double ScreenDpi => _cache.ScreenDPI is var cached and > 0
        ? cached
        : ReadAndCache(ref _cache.ScreenDPI, static device => device.ScreenDpi, 0, CheckNotNegative);
}
