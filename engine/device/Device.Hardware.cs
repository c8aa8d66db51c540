/*
 * Reads each value from the host's Hardware object on every access and caches nothing, so
 * GameLoop.Host must be available before a property is read.
 */
namespace Nexo;

public static partial class Device
{
    public static Battery Battery => GameLoop.Host.Hardware.Battery;

    public static GraphicsCard Graphics => GameLoop.Host.Hardware.Graphics;

    public static Processor Processor => GameLoop.Host.Hardware.Processor;

    public static int MemoryMegabytes => GameLoop.Host.Hardware.MemoryMegabytes;

    public static Displays Displays => GameLoop.Host.Hardware.Displays;

    public static Controllers Controllers => GameLoop.Host.Hardware.Controllers;
}
