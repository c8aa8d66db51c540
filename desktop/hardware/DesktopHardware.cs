using Nexo;
using SDL;
using static SDL.SDL3;

namespace Orchado;

/// <summary>Describes the player's hardware. Information that only the main thread can query is cached for other threads.</summary>
internal sealed unsafe class DesktopHardware(GameWindow window) : IHardware
{
    private readonly Lazy<Processor> _processor = new(ProcessorInfo.Read);

    public Battery Battery
    {
        get
        {
            const float UnknownLevel = -1;
            int percent;
            var powerState = SDL_GetPowerInfo(null, &percent);
            var level = percent < 0 ? UnknownLevel : percent / 100f;
            return new Battery(level, ToBatteryStatus(powerState));
        }
    }

    public GraphicsCard Graphics { get; private set; } = GraphicsInfo.Unknown;

    public Processor Processor => _processor.Value;

    public int MemoryMegabytes => SDL_GetSystemRAM();

    public Displays Displays { get; private set; } = new(1, 0);

    public Controllers Controllers
    {
        get
        {
            int touchDeviceCount;
            SDL_free(SDL_GetTouchDevices(&touchDeviceCount));
            // Only the main thread can list joysticks.
            var joystickNames = MainThread.IsCurrent ? GetJoystickNames() : [];
            return new Controllers(SDL_HasMouse(), touchDeviceCount > 0, joystickNames);
        }
    }

    /// <summary>
    /// Updates the information about the displays and the graphics card. Called on the main thread, after a frame has been painted.
    /// </summary>
    public void UpdateDisplayInfo()
    {
        int displayCount;
        SDL_free(SDL_GetDisplays(&displayCount));
        Displays = new Displays(displayCount, window.RefreshRate);
        Graphics = GraphicsInfo.Read(window.RendererName);
    }

    private static BatteryStatus ToBatteryStatus(SDL_PowerState state) => state switch
    {
        SDL_PowerState.SDL_POWERSTATE_ON_BATTERY => BatteryStatus.Discharging,
        SDL_PowerState.SDL_POWERSTATE_CHARGING => BatteryStatus.Charging,
        SDL_PowerState.SDL_POWERSTATE_CHARGED => BatteryStatus.Full,
        _ => BatteryStatus.Unknown,
    };

    /// <summary>
    /// Returns the names of the connected joysticks. SDL looks for joysticks only during this call, because the game does not use them.
    /// </summary>
    private static string[] GetJoystickNames()
    {
        // SDL's HIDAPI drivers would open the devices, which is not necessary to list their names.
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
