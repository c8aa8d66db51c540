using System.Globalization;
using Bake;
using Orchado;

CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
try
{
    SystemLibraries.VerifyImageLibraries();
    switch (args)
    {
        case ["show", var assets, var names, var picture]:
            ContactSheet.Paint(assets, names, picture);
            return 0;
        case ["icon", var art, var name, var icon]:
            ProgramIcon.Bake(art, name, icon);
            return 0;
        case [var assets, var target]:
            Bakery.Bake(assets, target);
            return 0;
        default:
            Console.Error.WriteLine("""
                bake ASSETS TARGET              makes the program's resource folder from the assets, as the build does
                bake icon ART NAME ICON         makes the sign of the program's file on Windows from an SVG
                bake show ASSETS NAMES PICTURE  paints the pictures whose names begin with one of NAMES (a,b) side by side into a PNG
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
    foreach (var fault in e.Faults)
    {
        Console.Error.WriteLine(fault);
    }

    return 1;
}
