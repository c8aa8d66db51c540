/*
 * Passes each read straight to the host's Machine object and keeps no copy, so the result depends
 * on the GameLoop.Host of that moment.
 */
namespace Nexo;

public static partial class Device
{
    public static Battery Battery => GameLoop.Host.Machine.Battery;

    public static GraphicsCard Graphics => GameLoop.Host.Machine.Graphics;

    public static Processor Processor => GameLoop.Host.Machine.Processor;

    public static int MemoryMegabytes => GameLoop.Host.Machine.MemoryMegabytes;

    public static Displays Displays => GameLoop.Host.Machine.Displays;

    public static Controllers Controllers => GameLoop.Host.Machine.Controllers;
}
