using System.Globalization;
using SDL;
using static SDL.SDL3;

// The least that a program with a window of a given width and height does; the start of the game is measured against it.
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
