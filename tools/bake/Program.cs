/*
 * Runs one of three commands, told apart by the number of arguments and the first word, and
 * reports failures on the error stream. The exit code is 0 on success, 1 for a reported error and
 * 2 for wrong usage.
 */
using System.Globalization;
using Bake;
using Orchado;

// Also covers threads started later, so numbers are formatted alike on each machine.
CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
try
{
    SystemLibraryChecker.VerifyImageLibraries();
    switch (args)
    {
        case ["show", var assets, var namePrefixes, var image]:
            ContactSheet.Render(assets, namePrefixes, image);
            return 0;
        case ["icon", var art, var name, var icon]:
            ProgramIcon.Bake(art, name, icon);
            return 0;
        case [var assets, var target]:
            ResourceBaker.Bake(assets, target);
            return 0;
        default:
            Console.Error.WriteLine("""
                bake ASSETS TARGET              builds the program's resource folder from the assets, as the build does
                bake icon ART NAME ICON         creates the icon of the Windows executable from an SVG file
                bake show ASSETS NAMES IMAGE    renders all sprites whose names start with one of NAMES (a,b) side by side into a PNG file
                """);
            return 2;
    }
}
catch (UserFacingException e)
{
    Console.Error.WriteLine($"bake : error : {e.Message}");
    return 1;
}
catch (AssetException e)
{
    // One line per error, so that build tools can link each to its file.
    foreach (var error in e.Errors)
    {
        Console.Error.WriteLine(error);
    }

    return 1;
}
