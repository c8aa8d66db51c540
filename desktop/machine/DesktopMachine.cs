using Nexo;
using SDL;
using static SDL.SDL3;

namespace Orchado;

/// <summary>The machine under the window. What only the main thread may ask the system for is kept for the other threads.</summary>
internal sealed unsafe class DesktopMachine(GameWindow window) : IMachine
{
    private readonly Lazy<Processor> _processor = new(ProcessorFacts.Read);

    public Battery Battery
    {
        get
        {
            int percent;
            var state = SDL_GetPowerInfo(null, &percent);
            return new Battery(percent < 0 ? -1 : percent / 100f, StatusOf(state));
        }
    }

    public GraphicsCard Graphics { get; private set; } = GraphicsFacts.Unknown;

    public Processor Processor => _processor.Value;

    public int MemoryMegabytes => SDL_GetSystemRAM();

    public Displays Displays { get; private set; } = new(1, 0);

    public Controllers Controllers
    {
        get
        {
            int touchDevices;
            SDL_free(SDL_GetTouchDevices(&touchDevices));
            return new Controllers(SDL_HasMouse(), touchDevices > 0, MainThread.IsCurrent ? JoystickNames() : []);
        }
    }

    /// <summary>Looks again at what shows the window and what paints it. Main thread, after a picture.</summary>
    public void Look()
    {
        int displays;
        SDL_free(SDL_GetDisplays(&displays));
        Displays = new Displays(displays, window.RefreshRate);
        Graphics = GraphicsFacts.Read(window.Driver);
    }

    private static BatteryStatus StatusOf(SDL_PowerState state) => state switch
    {
        SDL_PowerState.SDL_POWERSTATE_ON_BATTERY => BatteryStatus.Discharging,
        SDL_PowerState.SDL_POWERSTATE_CHARGING => BatteryStatus.Charging,
        SDL_PowerState.SDL_POWERSTATE_CHARGED => BatteryStatus.Full,
        _ => BatteryStatus.Unknown,
    };

    /// <summary>The game is not played with joysticks, so the system looks for them only while it is asked.</summary>
    private static string[] JoystickNames()
    {
        SDL_SetHint(SDL_HINT_JOYSTICK_HIDAPI, "0"u8);
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_JOYSTICK))
        {
            return [];
        }

        using var joysticks = SDL_GetJoysticks();
        string[] names = [.. Enumerable.Range(0, joysticks?.Count ?? 0).Select(i => SDL_GetJoystickNameForID(joysticks![i]) ?? "")];
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_JOYSTICK);
        return names;
    }
}
