using System.Numerics;
using Nexo;
using SDL;
using static SDL.SDL3;

namespace Orchado;

/// <summary>The program's window, with its renderer. Must be used on the main thread.</summary>
internal sealed unsafe class GameWindow : IDisposable
{
    private const string Title = "Orchado";
    private const float DotsPerInch = 96;
    private const uint FadeOutMilliseconds = 300;

    private readonly SDL_Window* _window;
    private readonly WaylandVisibilityDetector? _waylandVisibilityDetector;
    private readonly WindowSizeTracker _sizeTracker;
    private SDL_Renderer* _renderer;
    private Painter _painter;
    private ITextReceiver? _textReceiver;
    private (int X, int Y, int Width, int Height) _textInputArea;

    public GameWindow(WindowSize size)
    {
        _sizeTracker = new WindowSizeTracker(size);
        _window = CreateWindow(size);
        SDL_SetWindowMinimumSize(_window, Screen.Width / 6, Screen.Height / 6);
        if (size.IsMaximized && VideoSystem.IsWayland)
        {
            // If a window is created maximised, GNOME shows it at its restored size.
            SDL_MaximizeWindow(_window);
        }

        _painter = CreateRendererAndPainter();
        if (VideoSystem.IsX11)
        {
            // The window has been hidden until now. If OpenGL fails, SDL recreates the window for every other renderer that it tries, and a
            // visible window would move up by the height of its frame each time.
            new X11Window(_window).Show();
        }

        UpdateSize();
        if (VideoSystem.IsWayland)
        {
            var surface = SDL_GetPointerProperty(SDL_GetWindowProperties(_window), SDL_PROP_WINDOW_WAYLAND_SURFACE_POINTER, 0);
            _waylandVisibilityDetector = new WaylandVisibilityDetector(surface);
        }
    }

    /// <summary>The size of the window when it is not maximised, and whether it is currently maximised.</summary>
    public WindowSize Size => _sizeTracker.Size;

    /// <summary>The current position and scale of the game's view in the window.</summary>
    public Viewport Viewport { get; private set; }

    /// <summary>
    /// Whether the window is minimised or hidden. Wayland does not report this, so any invisible window counts as hidden there.
    /// </summary>
    public bool IsHidden => HasAnyFlag(SDL_WindowFlags.SDL_WINDOW_MINIMIZED | SDL_WindowFlags.SDL_WINDOW_HIDDEN)
        || (_waylandVisibilityDetector != null && (_waylandVisibilityDetector.IsHidden || HasAnyFlag(SDL_WindowFlags.SDL_WINDOW_OCCLUDED)));

    /// <summary>
    /// Whether the window has the focus. Under Wayland, always true if no keyboard is connected, because the focus cannot be determined in
    /// this case.
    /// </summary>
    public bool HasFocus =>
        HasAnyFlag(SDL_WindowFlags.SDL_WINDOW_INPUT_FOCUS) || (_waylandVisibilityDetector != null && !SDL_HasKeyboard());

    /// <summary>The handle of the window (HWND) on Windows.</summary>
    public nint Handle => SDL_GetPointerProperty(SDL_GetWindowProperties(_window), SDL_PROP_WINDOW_WIN32_HWND_POINTER, 0);

    /// <summary>The name of the SDL renderer, such as "opengl" or "software".</summary>
    public string RendererName => SDL_GetRendererName(_renderer) ?? "none";

    /// <summary>The refresh rate of the display that shows the window, in hertz, or 0 if it is unknown.</summary>
    public float RefreshRate
    {
        get
        {
            var mode = SDL_GetCurrentDisplayMode(SDL_GetDisplayForWindow(_window));
            return mode != null ? mode->refresh_rate : 0;
        }
    }

    /// <summary>Updates the view after the size or the pixel density of the window has changed.</summary>
    public void UpdateSize()
    {
        int width, height;
        SDL_GetWindowSizeInPixels(_window, &width, &height);
        Viewport = new Viewport(Math.Max(width, 1), Math.Max(height, 1), SDL_GetWindowPixelDensity(_window));
        // SDL returns 0 if the scale is unknown.
        Screen.Dpi = DotsPerInch * Math.Max(SDL_GetWindowDisplayScale(_window), 0.1f) / Viewport.Scale;
        Rendering.SetWindow(Viewport.VisibleArea, Viewport.Scale);
    }

    /// <summary>
    /// Synchronises the frames with the refresh rate of the display that shows the window. Returns the time between two frames, in seconds.
    /// </summary>
    public double SyncToDisplay()
    {
        var refreshRate = RefreshRate > 0 ? RefreshRate : FramePacer.TargetFrameRate;
        var refreshesPerFrame = Math.Max(1, (int)Math.Round(refreshRate / FramePacer.TargetFrameRate));
        if (SDL_SetRenderVSync(_renderer, refreshesPerFrame))
        {
            return refreshesPerFrame / refreshRate;
        }

        // Some drivers cannot wait for more than one refresh.
        if (SDL_SetRenderVSync(_renderer, 1))
        {
            return 1 / refreshRate;
        }

        // Without vertical sync, the program has to sleep between frames.
        return 1 / FramePacer.TargetFrameRate;
    }

    public void Paint(DrawList list)
    {
        UpdateTrackedSize();
        _waylandVisibilityDetector?.RequestCallback();
        _painter.Paint(list, Viewport);
    }

    /// <summary>Recreates the renderer and its textures after the graphics card was reset or lost.</summary>
    public void RecreateRenderer()
    {
        SDL_DestroyRenderer(_renderer);
        _painter = CreateRendererAndPainter();
    }

    /// <summary>Converts the position of a finger, given as a fraction of the window, to screen units.</summary>
    public Vector2 FingerToScreen(float x, float y) => Viewport.ToScreen(new Vector2(x * Viewport.Width, y * Viewport.Height));

    public void Minimize() => SDL_MinimizeWindow(_window);

    public void BringToFront()
    {
        if (_waylandVisibilityDetector != null)
        {
            HideAndShow(_waylandVisibilityDetector);
            return;
        }

        // Under X11, SDL's own functions would block while the window is on another virtual desktop.
        if (VideoSystem.IsX11)
        {
            new X11Window(_window).ActivateOnCurrentDesktop();
            return;
        }

        if (IsHidden)
        {
            SDL_RestoreWindow(_window);
        }

        SDL_RaiseWindow(_window);
    }

    /// <summary>Enables the system's input methods only while a text field has the focus, and places them next to the caret.</summary>
    public void UpdateTextInput(ITextReceiver? receiver)
    {
        if (receiver != _textReceiver)
        {
            // Restarting the text input discards the unfinished composition of the previous text field.
            SDL_StopTextInput(_window);
            if (receiver != null)
            {
                SDL_StartTextInput(_window);
            }

            _textReceiver = receiver;
            _textInputArea = default;
        }

        if (receiver is Component component)
        {
            var caret = component.Object.Get<UiTransform>()!.ToScreen(receiver.CaretArea);
            UpdateTextInputArea(caret);
        }
    }

    /// <summary>Sets the icon of the window for the title bar and the taskbar.</summary>
    /// <param name="icon">The part of a texture to use as the icon.</param>
    /// <param name="texturePixels">The pixels of the whole texture, with straight alpha.</param>
    public void SetIcon(Sprite icon, byte[] texturePixels)
    {
        const int BytesPerPixel = 4;
        var texture = icon.Texture;
        var left = (int)(icon.Source.X * texture.Width);
        var top = (int)(icon.Source.Y * texture.Height);
        var width = (int)(icon.Source.Width * texture.Width);
        var height = (int)(icon.Source.Height * texture.Height);
        var pitch = texture.Width * BytesPerPixel;
        fixed (byte* pixels = texturePixels)
        {
            var firstPixel = (nint)pixels + (top * pitch) + (left * BytesPerPixel);
            var surface = SDL_CreateSurfaceFrom(width, height, SDL_PIXELFORMAT_RGBA32, firstPixel, pitch);
            SDL_SetWindowIcon(_window, surface);
            SDL_DestroySurface(surface);
        }
    }

    /// <summary>Shows text as the window title and flashes the window in the taskbar.</summary>
    public void RequestAttention(string text)
    {
        SDL_SetWindowTitle(_window, text);
        SDL_FlashWindow(_window, SDL_FlashOperation.SDL_FLASH_UNTIL_FOCUSED);
    }

    /// <summary>Restores the normal window title and stops flashing the window in the taskbar.</summary>
    public void CancelAttention()
    {
        SDL_SetWindowTitle(_window, Title);
        SDL_FlashWindow(_window, SDL_FlashOperation.SDL_FLASH_CANCEL);
    }

    public void Dispose()
    {
        X11Errors.Ignore();
        _waylandVisibilityDetector?.Dispose();
        SDL_DestroyRenderer(_renderer);
        SDL_DestroyWindow(_window);
    }

    private static SDL_Window* CreateWindow(WindowSize size)
    {
        var flags = SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY;

        // Under Wayland, the window is only maximised after it has been created. GNOME would otherwise show it at its restored size.
        if (size.IsMaximized && !VideoSystem.IsWayland)
        {
            flags |= SDL_WindowFlags.SDL_WINDOW_MAXIMIZED;
        }

        if (VideoSystem.IsX11)
        {
            // The window is shown after its renderer has been created.
            flags |= SDL_WindowFlags.SDL_WINDOW_HIDDEN;
        }

        SDL_Window* window = null;
        if (OperatingSystem.IsLinux())
        {
            // SDL paints with OpenGL on Linux, and would replace a window that was created without OpenGL support.
            window = SDL_CreateWindow(Title, size.Width, size.Height, flags | SDL_WindowFlags.SDL_WINDOW_OPENGL);
        }

        if (window == null)
        {
            window = SDL_CreateWindow(Title, size.Width, size.Height, flags);
        }

        if (window == null)
        {
            throw SystemLibraryChecker.CreateWindowException(SDL_GetError());
        }

        return window;
    }

    /// <summary>Positions the system's input method (IME) window next to the caret.</summary>
    /// <param name="caret">The position of the caret, in screen units.</param>
    private void UpdateTextInputArea(Rect caret)
    {
        var upperLeftCorner = Viewport.ToPixels(new Vector2(caret.X, caret.Top)) / Viewport.Density;
        var size = new Vector2(caret.Width, caret.Height) * Viewport.Scale / Viewport.Density;
        var area = new SDL_Rect { x = (int)upperLeftCorner.X, y = (int)upperLeftCorner.Y, w = (int)size.X + 1, h = (int)size.Y + 1 };
        if (_textInputArea != (area.x, area.y, area.w, area.h))
        {
            _textInputArea = (area.x, area.y, area.w, area.h);
            SDL_SetTextInputArea(_window, &area, 0);
        }
    }

    /// <summary>Brings the window to the front by hiding and showing it again. Wayland does not let a program raise its window.</summary>
    private void HideAndShow(WaylandVisibilityDetector waylandVisibilityDetector)
    {
        if (HasAnyFlag(SDL_WindowFlags.SDL_WINDOW_INPUT_FOCUS))
        {
            return;
        }

        SDL_HideWindow(_window);

        // GNOME fades out a hidden window, and a window that is shown too early disappears with it. The sync starts the fade before the
        // delay.
        SDL_SyncWindow(_window);
        SDL_Delay(FadeOutMilliseconds);
        SDL_ShowWindow(_window);

        // GNOME also leaves a maximised window at its restored size if a frame is painted before the window is shown completely.
        SDL_SyncWindow(_window);
        waylandVisibilityDetector.MarkVisible();
    }

    private void UpdateTrackedSize()
    {
        // SDL does not report a minimised or hidden window as maximised.
        const SDL_WindowFlags FlagsWithoutSize =
            SDL_WindowFlags.SDL_WINDOW_MINIMIZED | SDL_WindowFlags.SDL_WINDOW_HIDDEN | SDL_WindowFlags.SDL_WINDOW_FULLSCREEN;
        if (HasAnyFlag(FlagsWithoutSize))
        {
            return;
        }

        int width, height;
        SDL_GetWindowSize(_window, &width, &height);
        _sizeTracker.Update(new WindowSize(width, height, HasAnyFlag(SDL_WindowFlags.SDL_WINDOW_MAXIMIZED)));
    }

    private bool HasAnyFlag(SDL_WindowFlags flags) => (SDL_GetWindowFlags(_window) & flags) != 0;

    private Painter CreateRendererAndPainter()
    {
        _renderer = SDL_CreateRenderer(_window, (byte*)null);
        if (_renderer == null)
        {
            throw SystemLibraryChecker.CreateWindowException(SDL_GetError());
        }

        return new Painter(_renderer);
    }
}
