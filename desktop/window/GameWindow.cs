using System.Numerics;
using Nexo;
using SDL;
using static SDL.SDL3;

namespace Orchado;

/// <summary>The program's window and what paints its content. Belongs to the main thread.</summary>
internal sealed unsafe class GameWindow : IDisposable
{
    private const string Title = "Orchado";
    private const float DotsPerInch = 96;
    private const uint FadeMilliseconds = 300;

    private readonly SDL_Window* _window;
    private readonly Onlooker? _onlooker;
    private readonly ShapeMemory _memory;
    private SDL_Renderer* _renderer;
    private Painter _painter;
    private ITextReceiver? _writer;
    private (int X, int Y, int Width, int Height) _writing;

    public GameWindow(WindowShape shape)
    {
        var (width, height, isMaximised) = shape;
        _memory = new ShapeMemory(shape);
        var flags = SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY
            | (isMaximised && !VideoSystem.IsWayland ? SDL_WindowFlags.SDL_WINDOW_MAXIMIZED : 0)
            | (VideoSystem.IsX11 ? SDL_WindowFlags.SDL_WINDOW_HIDDEN : 0);

        // On Linux the pictures are painted by OpenGL, which would replace a window that was not made for it.
        _window = OperatingSystem.IsLinux() ? SDL_CreateWindow(Title, width, height, flags | SDL_WindowFlags.SDL_WINDOW_OPENGL) : null;
        _window = _window != null ? _window : SDL_CreateWindow(Title, width, height, flags);
        if (_window == null)
        {
            throw SystemLibraries.NoWindow(SDL_GetError());
        }

        SDL_SetWindowMinimumSize(_window, Screen.Width / 6, Screen.Height / 6);
        if (isMaximised && VideoSystem.IsWayland)
        {
            // GNOME leaves a window that is born maximised at its free size.
            SDL_MaximizeWindow(_window);
        }

        _painter = CreatePainter();
        if (VideoSystem.IsX11)
        {
            // Where OpenGL fails, the window was made anew for each other way to paint. A visible one would have climbed by the height of its frame each time.
            new WindowManager(_window).Show();
        }

        Measure();
        if (VideoSystem.IsWayland)
        {
            _onlooker = new Onlooker(SDL_GetPointerProperty(SDL_GetWindowProperties(_window), SDL_PROP_WINDOW_WAYLAND_SURFACE_POINTER, 0));
        }
    }

    /// <summary>How the player has arranged the window.</summary>
    public WindowShape Shape => _memory.Shape;

    /// <summary>How the view lies in the window now.</summary>
    public ViewFit Fit { get; private set; }

    /// <summary>Under Wayland, whether nobody sees the window: it tells no program why.</summary>
    public bool IsMinimised => Is(SDL_WindowFlags.SDL_WINDOW_MINIMIZED | SDL_WindowFlags.SDL_WINDOW_HIDDEN)
        || (_onlooker != null && (_onlooker.IsGone || Is(SDL_WindowFlags.SDL_WINDOW_OCCLUDED)));

    /// <summary>Whether the player uses the window. Wayland tells that only to a machine with a keyboard.</summary>
    public bool HasFocus => Is(SDL_WindowFlags.SDL_WINDOW_INPUT_FOCUS) || (_onlooker != null && !SDL_HasKeyboard());

    /// <summary>What Windows calls the window.</summary>
    public nint SystemHandle => SDL_GetPointerProperty(SDL_GetWindowProperties(_window), SDL_PROP_WINDOW_WIN32_HWND_POINTER, 0);

    /// <summary>What paints the window: the graphics card's driver, or "software".</summary>
    public string Driver => SDL_GetRendererName(_renderer) ?? "none";

    /// <summary>The refresh rate of the display that shows the window, in hertz; 0 where it is unknown.</summary>
    public float RefreshRate
    {
        get
        {
            var mode = SDL_GetCurrentDisplayMode(SDL_GetDisplayForWindow(_window));
            return mode != null ? mode->refresh_rate : 0;
        }
    }

    /// <summary>Takes over the window's present size and density.</summary>
    public void Measure()
    {
        int width, height;
        SDL_GetWindowSizeInPixels(_window, &width, &height);
        Fit = new ViewFit(Math.Max(width, 1), Math.Max(height, 1), SDL_GetWindowPixelDensity(_window));
        Screen.Dpi = DotsPerInch * Math.Max(SDL_GetWindowDisplayScale(_window), 0.1f) / Fit.Scale;
        Drawing.SetWindow(Fit.Visible, Fit.Scale);
    }

    /// <summary>Follows the beat of the display that shows the window and answers the seconds from one frame to the next.</summary>
    public double FollowDisplay()
    {
        var rate = RefreshRate > 0 ? RefreshRate : FramePace.Rate;
        var beats = Math.Max(1, (int)Math.Round(rate / FramePace.Rate));
        if (SDL_SetRenderVSync(_renderer, beats))
        {
            return beats / rate;
        }

        return SDL_SetRenderVSync(_renderer, 1) ? 1 / rate : 1 / FramePace.Rate;
    }

    public void Paint(DrawList list)
    {
        Remember();
        _onlooker?.Ask();
        _painter.Paint(list, Fit);
    }

    /// <summary>Begins anew after the graphics card was reset or lost, with everything it held.</summary>
    public void RenewPainter()
    {
        SDL_DestroyRenderer(_renderer);
        _painter = CreatePainter();
    }

    /// <summary>The screen point of a finger, whose place is a share of the window.</summary>
    public Vector2 FingerToScreen(float x, float y) => Fit.ToScreen(new Vector2(x * Fit.Width, y * Fit.Height));

    public void Minimise() => SDL_MinimizeWindow(_window);

    public void BringToFront()
    {
        if (_onlooker != null)
        {
            Reopen(_onlooker);
            return;
        }

        if (VideoSystem.IsX11)
        {
            new WindowManager(_window).Fetch();
            return;
        }

        if (IsMinimised)
        {
            SDL_RestoreWindow(_window);
        }

        SDL_RaiseWindow(_window);
    }

    /// <summary>Lets the system's input methods work only while somebody takes text, and shows them where it is written.</summary>
    public void TakeText(ITextReceiver? writer)
    {
        if (writer != _writer)
        {
            // What was composed for one is not for the next.
            (_writer, _writing) = (writer, default);
            SDL_StopTextInput(_window);
            _ = writer != null && SDL_StartTextInput(_window);
        }

        if (writer is Component part)
        {
            var caret = part.Object.Get<Rectangle>()!.OnScreen(writer.CaretArea);
            var corner = Fit.ToPixels(new Vector2(caret.X, caret.Top)) / Fit.Density;
            var size = new Vector2(caret.Width, caret.Height) * Fit.Scale / Fit.Density;
            var place = new SDL_Rect { x = (int)corner.X, y = (int)corner.Y, w = (int)size.X + 1, h = (int)size.Y + 1 };
            if (_writing != (place.x, place.y, place.w, place.h))
            {
                _writing = (place.x, place.y, place.w, place.h);
                SDL_SetTextInputArea(_window, &place, 0);
            }
        }
    }

    /// <summary>Shows a picture as the program's sign in the window's bar and the list of programs.</summary>
    /// <param name="picture">The part of a texture to show.</param>
    /// <param name="colours">Those of the whole texture, standing for themselves.</param>
    public void ShowIcon(Sprite picture, byte[] colours)
    {
        var (texture, part) = (picture.Texture, picture.Source);
        var (left, top) = ((int)(part.X * texture.Width), (int)(part.Y * texture.Height));
        var (width, height) = ((int)(part.Width * texture.Width), (int)(part.Height * texture.Height));
        fixed (byte* pixels = colours)
        {
            var start = (nint)pixels + (((top * texture.Width) + left) * 4);
            var surface = SDL_CreateSurfaceFrom(width, height, SDL_PIXELFORMAT_RGBA32, start, texture.Width * 4);
            SDL_SetWindowIcon(_window, surface);
            SDL_DestroySurface(surface);
        }
    }

    /// <summary>Shows a text where the system lists its windows, and has it draw attention until the player looks. None shows the usual one.</summary>
    public void Call(string? text)
    {
        SDL_SetWindowTitle(_window, text ?? Title);
        SDL_FlashWindow(_window, text == null ? SDL_FlashOperation.SDL_FLASH_CANCEL : SDL_FlashOperation.SDL_FLASH_UNTIL_FOCUSED);
    }

    public void Dispose()
    {
        WindowErrors.Ignore();
        _onlooker?.Dispose();
        SDL_DestroyRenderer(_renderer);
        SDL_DestroyWindow(_window);
    }

    /// <summary>Wayland lets no program raise its window, but one that opens comes to the front.</summary>
    private void Reopen(Onlooker onlooker)
    {
        if (Is(SDL_WindowFlags.SDL_WINDOW_INPUT_FOCUS))
        {
            return;
        }

        SDL_HideWindow(_window);

        // GNOME lets a window fade away, and takes with it what it shows anew meanwhile. It has to hear of it before the wait.
        SDL_SyncWindow(_window);
        SDL_Delay(FadeMilliseconds);
        SDL_ShowWindow(_window);

        // It also leaves a maximised window at its free size when that is painted first.
        SDL_SyncWindow(_window);
        onlooker.Return();
    }

    private void Remember()
    {
        // A window that goes away counts as no longer maximised.
        if (!Is(SDL_WindowFlags.SDL_WINDOW_MINIMIZED | SDL_WindowFlags.SDL_WINDOW_HIDDEN | SDL_WindowFlags.SDL_WINDOW_FULLSCREEN))
        {
            int width, height;
            SDL_GetWindowSize(_window, &width, &height);
            _memory.Follow(new WindowShape(width, height, Is(SDL_WindowFlags.SDL_WINDOW_MAXIMIZED)));
        }
    }

    private bool Is(SDL_WindowFlags any) => (SDL_GetWindowFlags(_window) & any) != 0;

    private Painter CreatePainter()
    {
        _renderer = SDL_CreateRenderer(_window, (byte*)null);
        return _renderer != null ? new Painter(_renderer) : throw SystemLibraries.NoWindow(SDL_GetError());
    }
}
