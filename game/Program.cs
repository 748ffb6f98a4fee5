Console.WriteLine("the game is not built yet"); return 1;
