using System.Globalization;
using SDL;
using static SDL.SDL3;

// A minimal program that opens a window with the given width and height, as a reference for the startup time of the game.
unsafe
{
    if (!SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO))
    {
        Console.Error.WriteLine($"There is no screen to measure on: {SDL_GetError()}.");
        return;
    }

    var window = SDL_CreateWindow("Empty"u8, Size(args[0]), Size(args[1]), SDL_WindowFlags.SDL_WINDOW_RESIZABLE);
    var renderer = SDL_CreateRenderer(window, (byte*)null);
    SDL_RenderClear(renderer);
    Console.WriteLine(SDL_RenderPresent(renderer) ? "The first picture is there." : $"There is no picture: {SDL_GetError()}");
    Console.ReadLine();
}

static int Size(string text) => int.Parse(text, CultureInfo.InvariantCulture);
